// A POST as a library does it that is made for nothing else: the yardstick for the game's own. Prints its processor time.
#include <curl/curl.h>
#include <sys/resource.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

static double ProcessorSeconds() {
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) + double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) * 1e-6;
}

int main(int count, char** words) {
    if (count != 3) return 1;
    CURL* easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_URL, words[1]);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT, 30L);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, +[](char*, std::size_t, std::size_t size, void*) { return size; });
    const std::string message(std::strtoul(words[2], nullptr, 10), 'x');
    double least = 1e9;
    for (int round = 0; round < 20; ++round) {
        const double start = ProcessorSeconds();
        for (int i = 0; i < 100; ++i) {
            curl_mime* form = curl_mime_init(easy);
            curl_mimepart* part = curl_mime_addpart(form);
            curl_mime_name(part, "msg");
            curl_mime_data(part, message.data(), message.size());
            curl_easy_setopt(easy, CURLOPT_MIMEPOST, form);
            if (curl_easy_perform(easy) != CURLE_OK) return 1;
            curl_mime_free(form);
        }
        least = std::min(least, (ProcessorSeconds() - start) / 100);
    }
    std::printf("%.9f\n", least);
}
