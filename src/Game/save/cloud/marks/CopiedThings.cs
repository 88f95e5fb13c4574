using static NewestCopy;

/// <summary>
/// What lay ready for the next run when a copy of the save was made, with a value for each kind of
/// <see cref="ReadyThing"/>.
/// </summary>
/// <param name="Runs">
/// How many normal runs were over. Each of them has used up all that was bought, and for the next one he may buy the
/// same.
/// </param>
/// <param name="Goods">The <see cref="Fingerprint"/> of <see cref="HazelsGoods"/>.</param>
/// <param name="Stones">How many <see cref="BoughtStones"/> there were.</param>
/// <param name="Blessings">The item of each <see cref="PaidBlessing"/>.</param>
public sealed record CopiedThings(int Runs, string Goods, int Stones, params IReadOnlyList<int> Blessings)
{
    public static CopiedThings Of(GameSaveData save)
    {
        ActiveRunData run = save.activeRun;
        return new(
            ReadyInventory.RunsBefore(save),
            HazelsGoods.PrintOf(run),
            BoughtStones.CountLast(run),
            [.. run.progress.paidCampPriorityBlessItemIds.Distinct()]
        );
    }

    /// <summary>
    /// Reads what <see cref="ToString"/> has written. Null for any other text, also for one of an earlier version:
    /// <see cref="OldMarks"/> reads those.
    /// </summary>
    public static CopiedThings? Read(string text) =>
        text.Split('/') is [['n', .. var runs], var goods, ['s', .. var stones], .. var blessings]
            ? new(ReadNumber(runs), goods, ReadNumber(stones), [.. blessings.Select(ReadNumber)])
            : null;

    /// <summary>Whether he has bought nothing else since then. Whatever was laid is no purchase.</summary>
    public bool HaveAllOf(GameSaveData save) => ReadyThing.AllIn(save.activeRun).All(thing => thing.WasIn(this, save));

    /// <summary>
    /// The text in the mark of a copy. Other devices with an earlier version read it, too. So a new value stands before
    /// the blessings, with a letter of its own: they take it for one more blessing, which nobody has.
    /// </summary>
    public override string ToString()
    {
        (int runs, string goods, int stones, IReadOnlyList<int> blessings) = this;
        return string.Join('/', [$"n{runs}", goods, $"s{stones}", .. blessings.Select(static item => $"{item}")]);
    }

    /// <summary>By their texts, since two lists of the same blessings aren't equal.</summary>
    public bool Equals(CopiedThings? other) => other?.ToString() == ToString();

    public override int GetHashCode() => ToString().GetHashCode(StringComparison.Ordinal);
}
