using System.Globalization;
using System.Text.Json;
using Engine;
using static PassService;

/// <summary>
/// Reads the server's answers about passes. Our own sends a <see cref="PassListResponse"/> or a
/// <see cref="PassDetailResponse"/>. Another one may know the same by other keys, and write numbers as texts, so all
/// these forms are read. An answer that can't be read at all gives null.
/// </summary>
static class PassAnswers
{
    /// <summary>All names that <see cref="PassTierFb.xpRequired"/> may have.</summary>
    static readonly IReadOnlyList<string> _needs =
    [
        "xpRequired",
        "xp",
        "expRequired",
        "requiredExp",
        "requiredPassExp",
        "passExpRequired",
        "needExp",
        "passExp",
        "passExpNeed",
        "needPassExp",
        "needPassExpToNext",
        "requiredXp",
        "needXp",
    ];

    public static List<(BattlePassDetail Pass, string Thumbnail)>? ReadList(string? raw) =>
        Read(raw, static data =>
            Part(data, "seasons") is { ValueKind: JsonValueKind.Array } seasons
                ? seasons
                    .EnumerateArray()
                    .Where(static item => TextOf(item, "passId").Length > 0)
                    .Select(static item =>
                        (
                            ReadPass(item, "", isInList: true),
                            TextOf(Part(item, "season"), "thumbnailKey", "ThumbnailKey")
                        )
                    )
                    .ToList()
                : null
        );

    public static BattlePassDetail? ReadDetail(string? raw, string passId) =>
        Read(raw, data =>
            Part(data, "season") is { ValueKind: JsonValueKind.Object } item
                ? ReadPass(item, passId, isInList: false)
                : null
        );

    static T? Read<T>(string? raw, Func<JsonElement, T?> read)
        where T : class
    {
        if (string.IsNullOrEmpty(raw))
            return null;
        try
        {
            using JsonDocument answer = JsonDocument.Parse(raw);
            JsonElement root = answer.RootElement,
                data = Part(root, "data");
            return IsRefused(root) || IsRefused(data) ? null : read(data);
        }
        catch (Exception problem) when (problem is JsonException or InvalidOperationException)
        {
            Log.Warning($"[pass] an answer can't be read: {problem.Message}");
            return null;
        }

        static bool IsRefused(JsonElement part) =>
            part.ValueKind != JsonValueKind.Object
            || part.TryGetProperty("ok", out JsonElement ok) && ok.ValueKind == JsonValueKind.False;
    }

    /// <param name="isInList">
    /// Whether the pass comes from the list of passes, in which some keys may have other names.
    /// </param>
    static BattlePassDetail ReadPass(JsonElement item, string passId, bool isInList)
    {
        JsonElement season = Part(item, "season");
        JsonElement progress = Part(item, "progress");
        var pass = new BattlePassDetail
        {
            passId = TextOf(item, "passId") is { Length: > 0 } told ? told : passId,
            titleStringId = TextOf(season, "titleStringId", isInList ? "TitleStringId" : ""),
            seasonStringId = TextOf(season, "seasonStringId", isInList ? "SeasonStringId" : ""),
            campaignChapterId = TextOf(season, "campaignChapterId", "CampaignChapterId"),
            startDate = TextOf(season, "startDate", "StartDate"),
            endDate = EndOf(season),
            maxLevel = NumberOf(season, "maxLevel", "MaxLevel"),
            premiumPrice = NumberOf(season, "premiumPrice"),
            iapProductId = TextOf(season, "iapProductId").Trim(),
            progressionMode = TextOf(season, "progressionMode", "ProgressionMode") is { Length: > 0 } mode
                ? mode
                : PassMode.Xp,
            currentLevel = NumberOf(progress, "currentLevel"),
            currentPassXp = NumberOf(progress, "currentExp"),
            premiumPurchased = IsTrue(progress, "hasPremium") || !isInList && IsTrue(progress, "premiumPurchased"),
            freeClaimedLevel = Largest(progress, "claimedFreeRewards"),
            premiumClaimedLevel = Largest(progress, "claimedPremiumRewards"),
            equipmentDrawBaseline = NumberOf(progress, "equipmentDrawBaseline"),
            equipmentDrawCount = NumberOf(progress, "equipmentDrawCount"),
            hasEquipmentDrawBaseline = Has(progress, "equipmentDrawBaseline"),
            tiers =
            [
                .. Objects(Has(season, "tiers") ? Part(season, "tiers") : Part(season, "rewards"))
                    .Select(ReadTier)
                    .Where(static tier => tier.tier > 0)
                    .OrderBy(static tier => tier.tier),
            ],
        };
        pass.title = TextOf(season, "title") is { Length: > 0 } title ? title : pass.passId;
        if (pass.maxLevel < 1)
            pass.maxLevel = pass.tiers.Count == 0 ? 0 : pass.tiers[^1].tier;
        return pass;
    }

    static BattlePassTierEntry ReadTier(JsonElement tier) =>
        new()
        {
            tier = Has(tier, "level") ? NumberOf(tier, "level") : NumberOf(tier, "tier"),
            xpRequired = NumberOf(tier, _needs.FirstOrDefault(need => tier.TryGetProperty(need, out _)) ?? ""),
            freeRewards = ReadRewards(tier, "free", "freeRewards", "freeTrack"),
            premiumRewards = ReadRewards(tier, "premium", "premiumRewards", "premiumTrack"),
        };

    static List<BattlePassTierReward> ReadRewards(JsonElement tier, params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            if (tier.TryGetProperty(name, out JsonElement rewards))
                return
                [
                    .. Objects(rewards)
                        .Select(static reward => new BattlePassTierReward
                        {
                            type = TextOf(reward, "id", "itemId", "key", "type"),
                            amount = Has(reward, "count") ? NumberOf(reward, "count") : NumberOf(reward, "amount"),
                        })
                        .Where(static reward => reward.type.Length > 0 && reward.amount > 0),
                ];
        return [];
    }

    /// <summary>When a season ends: the first value whose key has "end" and "date" in it.</summary>
    static string EndOf(JsonElement season)
    {
        if (season.ValueKind != JsonValueKind.Object)
            return "";
        foreach (JsonProperty property in season.EnumerateObject())
        {
            if (
                !property.Name.Contains("end", StringComparison.OrdinalIgnoreCase)
                || !property.Name.Contains("date", StringComparison.OrdinalIgnoreCase)
            )
                continue;
            string written = TextOf(property.Value);
            DateTimeOffset? end =
                property.Value.ValueKind == JsonValueKind.Number
                    ? PassTimes.FromNumber(property.Value.GetDouble())
                    : PassTimes.Read(written);
            string told = end?.UtcDateTime.ToString("O", CultureInfo.InvariantCulture) ?? written;
            if (told.Length > 0)
                return told;
        }
        return "";
    }

    static IEnumerable<JsonElement> Objects(JsonElement list) =>
        list.ValueKind == JsonValueKind.Array
            ? list.EnumerateArray().Where(static one => one.ValueKind == JsonValueKind.Object)
            : [];

    static JsonElement Part(JsonElement whole, string name) =>
        whole.ValueKind == JsonValueKind.Object && whole.TryGetProperty(name, out JsonElement part) ? part : default;

    static bool Has(JsonElement whole, string name) =>
        Part(whole, name).ValueKind is not (JsonValueKind.Undefined or JsonValueKind.Null);

    static bool IsTrue(JsonElement whole, string name) => Part(whole, name).ValueKind == JsonValueKind.True;

    /// <summary>The first of these values that isn't empty.</summary>
    static string TextOf(JsonElement whole, params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            if (TextOf(Part(whole, name)) is { Length: > 0 } text)
                return text;
        return "";
    }

    static string TextOf(JsonElement value) =>
        value.ValueKind switch
        {
            JsonValueKind.String or JsonValueKind.Null => value.GetString() ?? "",
            JsonValueKind.Undefined => "",
            _ => value.GetRawText(),
        };

    static int NumberOf(JsonElement whole, params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            if (Has(whole, name))
                return NumberOf(Part(whole, name));
        return 0;
    }

    static int NumberOf(JsonElement value) =>
        value.ValueKind == JsonValueKind.Number ? (int)Math.Clamp(value.GetDouble(), int.MinValue, int.MaxValue)
        : int.TryParse(TextOf(value), NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number
        : 0;

    static int Largest(JsonElement whole, string name)
    {
        int largest = 0;
        if (Part(whole, name) is { ValueKind: JsonValueKind.Array } list)
            foreach (JsonElement one in list.EnumerateArray())
                largest = Math.Max(largest, NumberOf(one));
        return largest;
    }
}
