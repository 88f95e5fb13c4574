using System.Numerics;

namespace Audio.SFX;

/// <summary>
/// The sounds of a boss, by the names of its attacks. Capitals, blanks and punctuation in the names make no difference.
/// All bosses of the game have theirs in such a record, but for the Gorgon, who has a kind of her own.
/// </summary>
[Folder("audio/bosses")]
public sealed class CharacterSfxBossPatternBundle : ContentRecord
{
    /// <summary>Nothing reads it: a boss finds its sounds by the record's name.</summary>
    public string bossId = "";
    public Slot[] slots = [];

    /// <summary>The sounds by their simplified names. If several have the same name, the first one counts.</summary>
    Dictionary<string, Slot> ByName =>
        field ??= slots
            .Where(static slot => slot.HasClip)
            .DistinctBy(static slot => Normalize(slot.key))
            .ToDictionary(static slot => Normalize(slot.key));

    public bool TryPlay(string key, Vector2 worldPosition)
    {
        string asked = Normalize(key);
        Slot? slot = ByName.GetValueOrDefault(asked);
        if (slot is null && FallbackOf(asked) is { } other)
            slot = ByName.GetValueOrDefault(Normalize(other));
        return slot is not null && slot.TryPlay(worldPosition);
    }

    /// <summary>Only for records of others: the game's own say what is asked for.</summary>
    static string? FallbackOf(string normalized) =>
        normalized switch
        {
            "death" => "die",
            "attackthehandnormalstart" => "TheHand.stamp.ready",
            "attackthehandnormalfire" => "TheHand.stamp.attack",
            "attackthehandskillstart" => "TheHand.beam.ready",
            "attackthehandskillfire" => "TheHand.beam.fire",
            "attackthehanddashrocketready" => "TheHand.rocket.ready",
            "attackthehanddashrocketfire" => "TheHand.rocket.fire",
            _ => null,
        };

    static string Normalize(string key) =>
        string.Concat(key.Replace("+", "plus", StringComparison.Ordinal).Where(letter => !" _-().".Contains(letter)))
            .ToLowerInvariant();

    public sealed class Slot : CharacterSfxSlot
    {
        public required string key;
    }
}
