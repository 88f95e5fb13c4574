/// <summary>
/// The first chapter of the challenge. It is older than the others: it has no definition, and the save itself knows how
/// far the player came there.
/// </summary>
sealed record FirstChallenge : ChallengeEntry
{
    public override string Id => ChallengeChapterRuntime.LegacyChapterId;

    public override int HighestOpenLevel => EventModeData.GetUnlockedModeLevel(GameModeType.Classic);

    static BestFloors Floors => SaveLoadDataManager.Instance.BestFloors;

    public override int BestFloorOn(int level) => Floors.OfChallenge(level);

    public override IReadOnlyList<ModeRewards.Line> RewardsOn(int level)
    {
        int claimed = Floors.PaidThrough(level);
        return
        [
            .. UserCurrencyManager.Rules.classicCheckpoints.Select(checkpoint => new ModeRewards.Line(
                ItemIDType.StarGem,
                checkpoint.starGems,
                checkpoint.floor,
                checkpoint.floor <= claimed
            )),
        ];
    }

    protected override bool TryChooseStages()
    {
        StageManager.Instance.Segments.Prepare(forceReset: true);
        return true;
    }
}
