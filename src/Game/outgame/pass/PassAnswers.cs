using System.Globalization;
using System.Reflection;
using System.Text.Json;
using Engine;
using static PassService;

/// <summary>
/// Reads the server's answers about passes. Each field of a <see cref="BattlePass"/> and its levels is filled from the
/// key of its own name, so a new one needs no line here. Other servers spell some keys differently and write numbers
/// as texts. An answer that can't be read at all gives null.
/// </summary>
static class PassAnswers
{
    public static List<BattlePassDetail>? ReadList(string? raw) =>
        Read(raw, static data =>
            Part(data, "seasons") is { ValueKind: JsonValueKind.Array } seasons
                ? Objects(seasons)
                    .Select(static item => ReadPass(item, ""))
                    .Where(static pass => pass.passId.Length > 0)
                    .ToList()
                : null
        );

    public static BattlePassDetail? ReadDetail(string? raw, string passId) =>
        Read(raw, data =>
            Part(data, "season") is { ValueKind: JsonValueKind.Object } item ? ReadPass(item, passId) : null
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

    static BattlePassDetail ReadPass(JsonElement item, string passId)
    {
        JsonElement season = Part(item, "season"),
            progress = Part(item, "progress");
        BattlePassDetail pass = Fill(Fill(new BattlePassDetail(), season), progress);
        pass.passId = TextOf(Part(item, "passId")) is { Length: > 0 } told ? told : passId;
        pass.endDate = EndOf(season);
        pass.hasEquipmentDrawBaseline = IsSaid(Part(progress, "equipmentDrawBaseline"));
        if (pass.title.Length == 0)
            pass.title = pass.passId;
        pass.progressionMode = PassMode.Of(pass.progressionMode, pass.passId);
        if (pass.maxLevel < 1)
            pass.maxLevel = pass.tiers.Count == 0 ? 0 : pass.tiers[^1].tier;
        return pass;
    }

    /// <summary>
    /// The keys from which a field is filled: the first of them counts that says something. Most have only their own.
    /// </summary>
    static string[] KeysOf(string field) =>
        field switch
        {
            nameof(BattlePassDetail.currentPassXp) => ["currentExp"],
            nameof(BattlePassDetail.premiumPurchased) => ["hasPremium", "premiumPurchased"],
            nameof(BattlePassDetail.freeClaimedLevel) => ["claimedFreeRewards"],
            nameof(BattlePassDetail.premiumClaimedLevel) => ["claimedPremiumRewards"],
            nameof(BattlePassDetail.tiers) => ["tiers", "rewards"],
            nameof(BattlePassTierEntry.tier) => ["level", "tier"],
            nameof(BattlePassTierEntry.xpRequired) =>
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
            ],
            nameof(BattlePassTierEntry.freeRewards) => ["free", "freeRewards", "freeTrack"],
            nameof(BattlePassTierEntry.premiumRewards) => ["premium", "premiumRewards", "premiumTrack"],
            nameof(BattlePassTierReward.type) => ["id", "itemId", "key", "type"],
            nameof(BattlePassTierReward.amount) => ["count", "amount"],
            _ => [field],
        };

    /// <summary>Fields of which nothing is said keep their value.</summary>
    static T Fill<T>(T record, JsonElement from)
        where T : class
    {
        if (from.ValueKind == JsonValueKind.Object)
            foreach (FieldInfo field in typeof(T).GetFields())
                if (Find(from, KeysOf(field.Name), isFlag: field.FieldType == typeof(bool)) is { } value)
                    field.SetValue(record, ValueOf(field.FieldType, value));
        return record;
    }

    /// <param name="isFlag">Only true says something, and no number in its place.</param>
    static JsonElement? Find(JsonElement whole, string[] keys, bool isFlag)
    {
        foreach (string key in keys)
        foreach (JsonProperty one in whole.EnumerateObject())
            if (
                one.Name.Equals(key, StringComparison.OrdinalIgnoreCase)
                && (isFlag ? one.Value.ValueKind == JsonValueKind.True : IsSaid(one.Value))
            )
                return one.Value;
        return null;
    }

    static object ValueOf(Type type, JsonElement value)
    {
        if (type == typeof(int))
            return NumberOf(value);
        if (type == typeof(bool))
            return value.ValueKind == JsonValueKind.True;
        if (type == typeof(string))
            return TextOf(value);
        if (type == typeof(List<BattlePassTierReward>))
            return Objects(value)
                .Select(static reward => Fill(new BattlePassTierReward(), reward))
                .Where(static reward => reward.type.Length > 0 && reward.amount > 0)
                .ToList();
        if (type == typeof(List<BattlePassTierEntry>))
            return Objects(value)
                .Select(static tier => Fill(new BattlePassTierEntry(), tier))
                .Where(static tier => tier.tier > 0)
                .OrderBy(static tier => tier.tier)
                .ToList();
        throw new NotSupportedException($"No answer about passes has {type}.");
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

    static bool IsSaid(JsonElement value) =>
        value.ValueKind is not (JsonValueKind.Undefined or JsonValueKind.Null or JsonValueKind.False)
        && !(value.ValueKind == JsonValueKind.String && value.ValueEquals(""));

    static string TextOf(JsonElement value) =>
        value.ValueKind switch
        {
            JsonValueKind.String => value.GetString()!.Trim(), // A text is never null.
            JsonValueKind.Undefined or JsonValueKind.Null => "",
            _ => value.GetRawText(),
        };

    /// <summary>Of a list, such as that of the levels whose rewards were taken, the largest number.</summary>
    static int NumberOf(JsonElement value) =>
        value.ValueKind switch
        {
            JsonValueKind.Array => value.EnumerateArray().Select(NumberOf).DefaultIfEmpty().Max(),
            JsonValueKind.Number => (int)Math.Clamp(value.GetDouble(), int.MinValue, int.MaxValue),
            _ => int.TryParse(TextOf(value), NumberStyles.Integer, CultureInfo.InvariantCulture, out int number)
                ? number
                : 0,
        };
}
