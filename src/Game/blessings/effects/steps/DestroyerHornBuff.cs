using Engine;

public sealed class DestroyerHornBuff : BlessBuff
{
    public required float secondsBetween;
    public required AttacksByGrade attackDataList;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDestroyerHornEffect(player, instance, this);
}

/// <summary>
/// From time to time a horn marks a place on which the hero's attacks are stronger. If the blessing is lost, the place
/// stays until its time is over.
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
    /// The present horn of the game. It is kept outside the effect, or the hero could get a second one by losing the
    /// blessing and winning it again.
    /// </summary>
    sealed class Standing
    {
        public Ref<ModuleExecutor> Horn { get; set; }
    }
}
