using Engine;

/// <summary>The shells that foes drop, as far as the day's limit allows.</summary>
sealed class ShellCoin : IEventCoin
{
    const string Reserved = "eventCoin";

    public bool SharesRoll => true;
    public int FromEachFoe => 0;

    public DropWeights? Weights =>
        Shells.Dropping is { } status && (status.MonsterDropWeight > 0 || status.MonsterEmptyWeight > 0)
            ? new(status.MonsterDropWeight, status.MonsterEmptyWeight)
            : null;

    static ShellCollectEventService Shells => ShellCollectEventService.Instance;

    public bool MayFall(bool isMonsterDrop) => Shells.IsMonsterDropActive();

    public int CountOfDrop(int times) => Limit(times);

    public int Limit(int requested) =>
        Shells.Dropping is { } status
            ? GenericEventDropReservation.Clamp(
                requested,
                status.DailyDropCap - status.DailyDropCount,
                Reserved,
                runKey: ""
            )
            : 0;

    public void Track(SceneObject piece) => GenericEventDropReservation.Reserve(piece, Reserved, runKey: "");

    public bool TryTake(int times, long spawnSeq, string lootObjectKey)
    {
        Task<bool> counted = Shells.GrantMonsterDropAsync(
            times,
            ShellCollectEventService.BuildMonsterDropIdempotencyKey(lootObjectKey, spawnSeq),
            CancellationToken.None
        );
        counted.Watch("counting a shell");
        // In a run this is known at once. Otherwise the server is being asked, and the player needn't wait for it.
        return counted is not { IsCompletedSuccessfully: true, Result: false };
    }
}
