using System.Globalization;

namespace OutGame.Analytics;

/// <summary>One place for something worn, and what is in it.</summary>
public readonly struct RtLoadoutSlot(
    string itemKind,
    string slot,
    string? itemId,
    string? rarity,
    long? level,
    long? subLevel,
    bool equipped
)
{
    public readonly string ItemKind = itemKind;
    public readonly string Slot = slot;
    public readonly string ItemId = itemId ?? "";
    public readonly string Rarity = rarity ?? "";
    public readonly long? Level = level;
    public readonly long? SubLevel = subLevel;
    public readonly bool Equipped = equipped;

    /// <param name="level">The level of the place itself.</param>
    public static RtLoadoutSlot Empty(string itemKind, string slot, long? level) =>
        new(itemKind, slot, itemId: null, rarity: null, level, subLevel: null, equipped: false);

    public string Key => $"{ItemKind}:{Slot}";

    /// <summary>Changes with everything that is told of this place.</summary>
    public string Fingerprint => $"{(Equipped ? "1" : "0")}|{ItemId}|{Rarity}|{Written(Level)}|{Written(SubLevel)}";

    static string Written(long? number) => number?.ToString(CultureInfo.InvariantCulture) ?? "-";
}
