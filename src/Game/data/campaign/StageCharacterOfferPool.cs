/// <summary>What one hero may be offered in a stage.</summary>
public sealed class StageCharacterOfferPool
{
    public required PlayerType playerType;
    public List<KarmaCardEffect> karmaPositivePool = [];
    public List<Bless> blessingPool = [];

    public bool HasKarmaPositivePool => karmaPositivePool.Count > 0;
    public bool HasBlessingPool => blessingPool.Count > 0;

    public List<KarmaCardEffect> CollectKarmaPositivePool() => [.. karmaPositivePool];

    /// <summary>
    /// A new list, so callers may change it. The pool itself can be shared, because
    /// ChapterData.Complete gives one list to several heroes and stages.
    /// </summary>
    public List<Bless> CollectBlessingPool() => [.. blessingPool];
}
