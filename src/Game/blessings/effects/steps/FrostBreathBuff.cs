public sealed class FrostBreathBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveFrostBreathEffect(player, instance, attackData);
}

/// <summary>While the hero holds its skill, it breathes frost.</summary>
public sealed class ActiveFrostBreathEffect(Player player, BlessInstance instance, AttackData attackData) : BlessingEffect(player, instance), IUpdatableBuff
{
    const float UsualSeconds = 1.25f;

    BlessingClock _clock;
    float _breathInterval;

    protected override void Begin() { }

    protected override void RecalculateStats() => _breathInterval = ValueOf(BlessTag.Time) ?? UsualSeconds;

    public void Update(float deltaTime)
    {
        if (!Hero.IsHoldingActiveSkill) _clock.Restart();
        else if (_clock.Tick(deltaTime, _breathInterval)) Breathe();
    }

    void Breathe()
    {
        Hero.AttackSystem?.GenerateAttack(attackData, Hero);
        FlashIcon();
    }
}
