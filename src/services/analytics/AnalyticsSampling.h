#pragma once

#include <map>
#include <optional>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::Analytics {

// The share of each category's events that is sent, from 0 to 1.
struct AnalyticsSampleRates {
    float Game = 0.001f;
    float GameSession = 1;
    float AppSession = 1;
    float Error = 0.01f;
    float StorePurchase = 1;
    float Metagame = 1;
    float Inventory = 1;
    float Newsfeed = 0.01f;
    float Account = 0.01f;

    void ApplyMultiplier(float multiplier);

    SAVED_RECORD(AnalyticsSampleRates)
};

// The title data "AnalyticsSettings".
struct AnalyticsSettings {
    AnalyticsSampleRates SampleRates;

    SAVED_RECORD(AnalyticsSettings)
};

// Decides which events leave the device: a category's all or none, for a whole run or a whole match.
class AnalyticsSampling {
public:
    INNER_ENUM(SamplingCategories, int, Game, GameSession, AppSession, Error, StorePurchase, Metagame,
               Inventory, Newsfeed, Account)

    struct QueryResult {
        QueryResult(float probability, bool isInSample);

        float Probability;
        bool IsInSample;
    };

    // Decides once. Samplers of equal rates share their draw.
    struct SamplerClusteredApp {
        SamplerClusteredApp(float rate, std::map<float, float>& draws);

        QueryResult Result;
    };

    // Decides by the match's id and the rate alone, so that all its players report it or none does.
    class SamplerClusteredGame {
    public:
        explicit SamplerClusteredGame(float probability) : _probability(probability) {}
        const QueryResult& Query(const std::string& gameId);

    private:
        float _probability;
        std::string _currentGameId;
        std::optional<QueryResult> _result;
    };

    explicit AnalyticsSampling(const AnalyticsSampleRates& sampleRates);

    QueryResult Query(SamplingCategories category, const std::string& gameId);

private:
    SamplerClusteredGame _game, _gameSession;
    std::map<SamplingCategories, SamplerClusteredApp> _ofTheRun;
};

}  // namespace Veskaran::Analytics
