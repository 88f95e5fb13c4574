using Engine;

namespace OutGame.Analytics;

/// <summary>From where this installation came: the first answer counts and stays.</summary>
public static class AirbridgeAttributionStore
{
    const string LogPrefix = "[AirbridgeAttribution]",
        ChannelPrefsKey = "airbridge_attr_channel",
        CampaignPrefsKey = "airbridge_attr_campaign";

    static IReadOnlyList<string> ChannelKeys { get; } = ["attributedChannel", "attributed_channel"];
    static IReadOnlyList<string> CampaignKeys { get; } = ["attributedCampaign", "attributed_campaign"];

    public static void Initialize()
    {
        if (Game.Find<IAttributionService>() is not { } service || Game.Find<Registered>() is not null)
            return;
        Game.Current.Add(new Registered());
        try
        {
            service.SetOnAttributionReceived(OnAttributionReceived);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} SetOnAttributionReceived 등록 실패(무시): {problem.Message}");
        }
    }

    public static void OnAttributionReceived(IReadOnlyDictionary<string, object?>? values)
    {
        if (values is null or { Count: 0 })
            return;
        try
        {
            bool isChannelNew = SaveIfAbsent(ChannelPrefsKey, ReadFirst(values, ChannelKeys)),
                isCampaignNew = SaveIfAbsent(CampaignPrefsKey, ReadFirst(values, CampaignKeys));
            if (isChannelNew || isCampaignNew)
                Game.Of<KeyValueStore>().Flush();
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} 어트리뷰션 저장 실패(무시): {problem.Message}");
        }
    }

    /// <summary>False when neither is known; unknown ones are empty.</summary>
    public static bool TryGet(out string channel, out string campaign)
    {
        channel = "";
        campaign = "";
        try
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            channel = store.GetText(ChannelPrefsKey);
            campaign = store.GetText(CampaignPrefsKey);
        }
        catch (Exception problem)
        {
            Log.Warning($"{LogPrefix} TryGet 실패(무시): {problem.Message}");
        }
        return channel.Length > 0 || campaign.Length > 0;
    }

    static string ReadFirst(IReadOnlyDictionary<string, object?> values, IReadOnlyList<string> keys) =>
        keys.Select(key => values.GetValueOrDefault(key)?.ToString())
            .FirstOrDefault(static value => !string.IsNullOrEmpty(value))
        ?? "";

    static bool SaveIfAbsent(string key, string value)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (value.Length == 0 || store.GetText(key).Length > 0)
            return false;
        store.SetText(key, value);
        return true;
    }

    /// <summary>Once for each game is enough.</summary>
    sealed class Registered;
}
