/*
 * Carries the attribution service's answer into the key-value store and back out. Initialize hands
 * the service a callback, if there is a service; the callback picks a channel and a campaign from
 * the answer, stores them and flushes. TryGet reads only the store, so it also works in later
 * sessions without a new answer.
 */
using Engine;

namespace OutGame.Analytics;

/// <summary>Remembers from where this installation came. The first answer counts and stays.</summary>
public static class AirbridgeAttributionStore
{
    const string LogPrefix = "[AirbridgeAttribution]",
        ChannelPrefsKey = "airbridge_attr_channel",
        CampaignPrefsKey = "airbridge_attr_campaign";

    static IReadOnlyList<string> ChannelKeys { get; } = ["attributedChannel", "attributed_channel"];
    static IReadOnlyList<string> CampaignKeys { get; } = ["attributedCampaign", "attributed_campaign"];

    public static void Initialize()
    {
        try
        {
            Game.Find<IAttributionService>()?.SetOnAttributionReceived(OnAttributionReceived);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} the service doesn't say where players come from: {problem.Message}");
        }
    }

    public static void OnAttributionReceived(IReadOnlyDictionary<string, object?> values)
    {
        // Each value is kept by itself: if the first answer has only a channel, a later one can
        // still add the campaign.
        SaveIfAbsent(ChannelPrefsKey, ReadFirst(values, ChannelKeys));
        SaveIfAbsent(CampaignPrefsKey, ReadFirst(values, CampaignKeys));
        Game.Of<KeyValueStore>().Flush();
    }

    /// <summary>False when neither is known; unknown ones are empty.</summary>
    public static bool TryGet(out string channel, out string campaign)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        channel = store.GetText(ChannelPrefsKey);
        campaign = store.GetText(CampaignPrefsKey);
        return channel.Length > 0 || campaign.Length > 0;
    }

    /// <summary>
    /// Tries the spellings in order and passes over missing, null and empty values: with
    /// "attributedChannel" empty and "attributed_channel" = "x", it gives "x". Without any it gives
    /// "", which SaveIfAbsent doesn't store.
    /// </summary>
    static string ReadFirst(IReadOnlyDictionary<string, object?> values, IReadOnlyList<string> keys) =>
        keys.Select(key => values.GetValueOrDefault(key)?.ToString())
            .FirstOrDefault(static value => !string.IsNullOrEmpty(value))
        ?? "";

    static void SaveIfAbsent(string key, string value)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (value.Length > 0 && store.GetText(key).Length == 0)
            store.SetText(key, value);
    }
}
