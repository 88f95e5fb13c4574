/*
 * Alternates between two phases, told apart by whether _descentTimer is above zero. In the first,
 * hits and kills add conviction until the threshold is reached and Descend starts the light, the
 * bonus and the timer. In the second, Update runs the timer down, then removes the light and the
 * bonus.
 */
using Engine;

public sealed class ChampionBuff : GatheringBuff
{
    public required int convictionPerHit,
        convictionPerKill;
    public required float statBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveChampionEffect(player, instance, this);
}

/// <summary>
/// Hits and kills add up to conviction. When there is enough of it, light comes down on the hero, and all his fighting
/// stats are better for a while.
/// </summary>
public sealed class ActiveChampionEffect(Player player, BlessInstance instance, ChampionBuff buff)
    : GatheringEffect<ChampionBuff>(player, instance, buff),
        IUpdatableBuff
{
    readonly StackCounter _conviction = new(player);
    int _convictionThreshold;
    float _descentDuration,
        _descentTimer;
    Ref<SceneObject> _light;

    protected override void Begin()
    {
        OnNormalHit((_, _) => Gain(Buff.convictionPerHit));
        OnEnemyDied(_ => Gain(Buff.convictionPerKill));
        AtEnd(HideLight);
    }

    /// <summary>
    /// A descent under way keeps its length, since the duration is read only when one starts.
    /// </summary>
    protected override void RecalculateStats()
    {
        _convictionThreshold = CountOf(BlessTag.Scale);
        _descentDuration = ValueOf(BlessTag.Time);
    }

    public void Update(float deltaTime)
    {
        if (_descentTimer <= 0)
            return;
        _descentTimer -= BlessingTimeHelper.GetScaledDeltaTime(deltaTime);
        if (_descentTimer > 0)
            return;
        HideLight();
        Strengthen(0);
        TellLoss();
    }

    void Gain(int amount)
    {
        // Hits and kills during a descent add nothing, so it can't be prolonged or started twice.
        if (_descentTimer > 0)
            return;
        _conviction.Gain(amount: amount);
        // A gain may overshoot: at a threshold of 10, a kill worth 5 takes 9 to 14, which also
        // counts.
        if (_conviction.Count >= _convictionThreshold)
            Descend();
    }

    void Descend()
    {
        _descentTimer = _descentDuration;
        _conviction.Lose();
        Put(BlessEffectType.ChampionActivate, Hero.Object.Position);
        _light = ShowOnHero(BlessEffectType.Champion);
        Strengthen(1);
        FlashIcon();
    }

    /// <param name="part">1 for all of it, 0 for nothing.</param>
    void Strengthen(float part)
    {
        SetFightingStats(part * Buff.statBonus);
        // Negative, so that the bonus shortens the charge: a statBonus of 0.2 gives -0.2.
        SetStat(StatType.ChargeTime, ModifierType.Percent, part * -Buff.statBonus);
    }

    void HideLight() => Pool.Return(_light.Now);
}
