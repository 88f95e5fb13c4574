using Engine;

public sealed class DestroyerHornBuff : BlessBuff
{
    public required float secondsBetween;
    public required AttacksByGrade attackDataList;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDestroyerHornEffect(player, instance, this);
}

/// <summary>
/// Every so often a horn calls the hero to a place where its blows are stronger. A place that stands when the blessing
/// goes is his until its time is over.
/// </summary>
public sealed class ActiveDestroyerHornEffect(Player player, BlessInstance instance, DestroyerHornBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    BlessingClock _clock;

    protected override void Begin() => Call();

    protected override void RecalculateStats() { }

    public void Update(float deltaTime)
    {
        if (_clock.Tick(deltaTime, buff.secondsBetween))
            Call();
    }

    void Call()
    {
        Standing standing = Game.Own<Standing>();
        standing.Horn.Now?.DespawnWithoutEndEffects();
        Use(buff.attackDataList.For(Instance), horn => standing.Horn = horn);
        FlashIcon();
    }

    /// <summary>
    /// The one horn that stands. Two would add up when the hero loses the blessing and wins it again.
    /// </summary>
    sealed class Standing
    {
        public Ref<ModuleExecutor> Horn { get; set; }
    }
}
