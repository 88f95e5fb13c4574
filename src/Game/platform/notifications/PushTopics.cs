using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>
/// The topics of which this device wants messages. Each request to the server names all of them, so none from another
/// channel, language or account can be left over there.
/// </summary>
public sealed class PushTopics
{
    const string FirstVersion = "0.0.8",
        AnyLanguage = "lang_any",
        RewardTimeZone = "ontime_tz_",
        AudienceKey = "fcm_audience_topics_signature_v1";
    const int RewardTimeZoneLetters = 32;

    string _rewardTimeZone = "";
    bool _isRewardTimeZoneKnown;

    public static string Broadcast => ReleaseChannelContext.Channel == "dev" ? "all_dev" : "all_live";

    /// <summary>
    /// The groups of players to which this one belongs. Letters in the game are addressed to such groups, so he belongs
    /// to them whether he wants notifications or not.
    /// </summary>
    public static List<string> Audience
    {
        get
        {
            List<string> topics = [Broadcast, ToLanguageTopicName(Game.Of<Texts>().Language), AnyLanguage];
            if (StartupGateVersions.Compare(Application.Version, FirstVersion) >= 0)
                topics.Add("client_0_0_8_plus");
            if (
                RegionInfo.CurrentRegion.TwoLetterISORegionName is [var first, var second]
                && char.IsAsciiLetter(first)
                && char.IsAsciiLetter(second)
            )
                topics.Add($"country_{char.ToLowerInvariant(first)}{char.ToLowerInvariant(second)}");
            topics.Sort(StringComparer.Ordinal);
            return topics;
        }
    }

    /// <summary>Empty without the player's consent, and until the channel of his account is known.</summary>
    public List<string> Wanted
    {
        get
        {
            if (!PushNotificationConsent.IsDeliveryEnabled || !ReleaseChannelContext.IsResolved)
                return [];
            List<string> topics = Audience;
            if (_rewardTimeZone.Length > 0)
                topics.Add(_rewardTimeZone);
            return topics;
        }
    }

    /// <summary>Whether the server already knows all topics as they are now.</summary>
    public bool AreTold => Keys(Wanted).All(static kept => Game.Of<KeyValueStore>().GetText(kept.Key) == kept.Value);

    /// <param name="topic">
    /// The server's name for a group of time zones. Empty when it knows none, or while the player moves to another one.
    /// </param>
    public void TakeRewardTimeZone(string topic)
    {
        bool isWellFormed =
            topic.StartsWith(RewardTimeZone, StringComparison.Ordinal)
            && topic.Length == RewardTimeZone.Length + RewardTimeZoneLetters
            && topic[RewardTimeZone.Length..].All(char.IsAsciiHexDigitLower);
        _rewardTimeZone = isWellFormed ? topic : "";
    }

    /// <summary>
    /// Asks the server for the topic of the player's time zone until it has answered once, and only if he wants
    /// notifications.
    /// </summary>
    public async Task AskRewardTimeZone()
    {
        if (_isRewardTimeZoneKnown || Wanted.Count == 0)
            return;
        ServerAnswer<RewardTimeZoneStatusResponse> answer = await BackendClient.Ask(
            BackendClients.Account.GetRewardTimeZoneStatusAsync(CancellationToken.None)
        );
        if (answer.Granted is not { } told)
            return;
        TakeRewardTimeZone(told.pending.Length == 0 && told.current.Length > 0 ? told.fcmTopic : "");
        _isRewardTimeZoneKnown = true;
    }

    /// <summary>Stores the topics that the server has been told.</summary>
    public static void Remember(List<string> told)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        foreach ((string key, string value) in Keys(told))
            if (value.Length > 0)
                store.SetText(key, value);
            else
                store.Delete(key);
        store.FlushSoon();
    }

    /// <summary>
    /// Tells the server to which groups this player belongs. Does so again only when one of them, or the version of the
    /// game, has changed.
    /// </summary>
    public static async Task ReportAudience(bool isWanted)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        List<string> topics = Audience;
        string signature = isWanted ? $"{Application.Version}|{string.Join('|', topics)}" : "";
        if (store.GetText(AudienceKey) == signature)
            return;
        if (isWanted)
        {
            var answer = await BackendClient.Ask(
                BackendClients.Mail.UpdateAudienceAsync(
                    new() { topics = topics, appVersion = Application.Version },
                    CancellationToken.None
                )
            );
            if (answer.Granted is null)
                return;
            store.SetText(AudienceKey, signature);
        }
        else
            store.Delete(AudienceKey);
        store.FlushSoon();
    }

    public static string ToLanguageTopicName(string code) =>
        code.Replace('_', '-').ToLowerInvariant() switch
        {
            ['k', 'o', ..] => "lang_ko",
            ['j', 'a', ..] => "lang_ja",
            "zh-hant" or ['z', 'h', '-', 't', 'w', ..] or ['z', 'h', '-', 'h', 'k', ..] => "lang_zh_hant",
            ['z', 'h', ..] => "lang_zh_hans",
            "ru-ru" => "lang_ru",
            "pt-br" => "lang_pt_br",
            "pt-pt" => "lang_pt",
            "es-mx" or "es-es" => "lang_es",
            "de-de" => "lang_de",
            "fr-fr" => "lang_fr",
            "it-it" => "lang_it",
            _ => "lang_en",
        };

    /// <summary>The topics as the store keeps them. An empty value means that its key isn't there.</summary>
    static IEnumerable<(string Key, string Value)> Keys(List<string> topics)
    {
        string zone = Find(RewardTimeZone);
        return
        [
            ("fcm_broadcast_topic_v1", Find("all_")),
            ("fcm_client_version_topic_v1", Find("client_")),
            ("fcm_country_topic_v1", Find("country_")),
            (
                "fcm_language_topic_v1",
                topics.Find(static topic => topic.StartsWith("lang_", StringComparison.Ordinal) && topic != AnyLanguage)
                    ?? ""
            ),
            ("fcm_language_any_topic_v1", topics.Contains(AnyLanguage) ? "1" : ""),
            ("fcm_reward_timezone_topic_v1", zone),
            ("fcm_reward_timezone_topic_uid_v1", zone.Length > 0 ? AuthRuntimeContext.Uid : ""),
        ];

        string Find(string start) => topics.Find(topic => topic.StartsWith(start, StringComparison.Ordinal)) ?? "";
    }
}
