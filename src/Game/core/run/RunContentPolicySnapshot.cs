/*
 * Checks a policy document and turns it into an immutable snapshot that answers whether a blessing
 * or karma effect is disabled. TryFromDto is the gate: it accepts or refuses a document as a
 * whole, and sorts and deduplicates the lists before the private constructor stores them. Lookups
 * and ContentEquals rely on that normal form. ToDto leads back to a document that passes the same
 * checks.
 */
using System.Collections.Immutable;

/// <summary>
/// Blessings and karma effects that the server has switched off. Only valid policies become one of these.
/// </summary>
public sealed class RunContentPolicySnapshot
{
    public const int SupportedSchemaVersion = 1;
    public const int MaxRevisionLength = 64,
        MaxEffectIdLength = 128,
        MaxEntriesPerList = 256;

    readonly ImmutableArray<int> _disabledBlessItemIds;
    readonly ImmutableArray<string> _disabledKarmaPositiveEffectIds,
        _disabledKarmaNegativeEffectIds;

    /// <summary>
    /// Checks nothing itself, so callers must pass lists that are already valid, distinct and
    /// sorted.
    /// </summary>
    RunContentPolicySnapshot(
        string revision,
        ImmutableArray<int> blessings,
        ImmutableArray<string> positive,
        ImmutableArray<string> negative
    )
    {
        Revision = revision;
        _disabledBlessItemIds = blessings;
        _disabledKarmaPositiveEffectIds = positive;
        _disabledKarmaNegativeEffectIds = negative;
    }

    /// <summary>Switches nothing off.</summary>
    public static RunContentPolicySnapshot EmbeddedEmpty { get; } = new("embedded-empty", [], [], []);

    public int SchemaVersion => SupportedSchemaVersion;
    public string Revision { get; }

    public static bool TryFromDto(RunContentPolicyDto? document, out RunContentPolicySnapshot snapshot)
    {
        // Set first, so that a refusal at any later step still leaves the caller a usable
        // snapshot.
        snapshot = EmbeddedEmpty;
        string revision = document?.revision?.Trim() ?? "";
        int[] blessings = document?.disabledBlessItemIds ?? [];
        // A null document ends here too, since its missing version doesn't equal 1. The code below
        // may therefore read the document without a null check.
        if (document?.schemaVersion != SupportedSchemaVersion || !IsToken(revision, MaxRevisionLength))
            return false;
        // Counted before duplicates are dropped: 257 copies of one id are refused.
        if (blessings.Length > MaxEntriesPerList || Array.Exists(blessings, id => id < 1))
            return false;
        if (
            EffectIds(document.disabledKarmaPositiveEffectIds) is not { } positive
            || EffectIds(document.disabledKarmaNegativeEffectIds) is not { } negative
        )
            return false;
        // Sorting makes ContentEquals independent of the order in which ids were sent: [3, 1, 3]
        // and [1, 3] both become [1, 3].
        snapshot = new(revision, [.. blessings.Distinct().Order()], positive, negative);
        return true;
    }

    /// <summary>
    /// A refused document switches nothing off; none of its valid entries are kept.
    /// </summary>
    public static RunContentPolicySnapshot FromDtoOrEmpty(RunContentPolicyDto? document) =>
        TryFromDto(document, out RunContentPolicySnapshot snapshot) ? snapshot : EmbeddedEmpty;

    public bool IsKarmaPositiveDisabled(string effectId) => Contains(_disabledKarmaPositiveEffectIds, effectId);

    public bool IsKarmaNegativeDisabled(string effectId) => Contains(_disabledKarmaNegativeEffectIds, effectId);

    public bool IsBlessDisabled(int itemId) => _disabledBlessItemIds.Contains(itemId);

    /// <summary>True when both have the same revision and the same entries.</summary>
    public bool ContentEquals(RunContentPolicySnapshot other) =>
        Revision == other.Revision
        && _disabledBlessItemIds.SequenceEqual(other._disabledBlessItemIds)
        && _disabledKarmaPositiveEffectIds.SequenceEqual(other._disabledKarmaPositiveEffectIds)
        && _disabledKarmaNegativeEffectIds.SequenceEqual(other._disabledKarmaNegativeEffectIds);

    /// <summary>
    /// Copies the lists into new arrays, so changes to the result don't reach this snapshot.
    /// </summary>
    public RunContentPolicyDto ToDto() =>
        new()
        {
            schemaVersion = SchemaVersion,
            revision = Revision,
            disabledBlessItemIds = [.. _disabledBlessItemIds],
            disabledKarmaPositiveEffectIds = [.. _disabledKarmaPositiveEffectIds],
            disabledKarmaNegativeEffectIds = [.. _disabledKarmaNegativeEffectIds],
        };

    static bool Contains(ImmutableArray<string> disabled, string effectId) =>
        disabled.Contains(effectId.Trim(), StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// Null means refused, while a missing list counts as empty and is accepted.
    /// </summary>
    static ImmutableArray<string>? EffectIds(string[]? given)
    {
        string[] ids = [.. (given ?? []).Select(id => id.Trim())];
        if (ids.Length > MaxEntriesPerList || !Array.TrueForAll(ids, id => IsToken(id, MaxEffectIdLength)))
            return null;
        // Of ids that differ only in case, the first spelling stays: "b", "A", "a" become "A",
        // "b".
        return [.. ids.Distinct(StringComparer.OrdinalIgnoreCase).Order(StringComparer.Ordinal)];
    }

    /// <summary>
    /// Blanks inside the text are refused: "fire/up:1" passes, "fire up" doesn't.
    /// </summary>
    static bool IsToken(string text, int longest) =>
        text.Length > 0
        && text.Length <= longest
        && text.All(static letter => char.IsAsciiLetterOrDigit(letter) || "-./:_".Contains(letter));
}
