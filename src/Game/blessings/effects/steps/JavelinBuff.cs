using Audio.SFX;

public sealed class JavelinBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveJavelinEffect(player, instance, attacksByGrade);
}

/// <summary>While the hero holds its skill, javelins fly.</summary>
public sealed class ActiveJavelinEffect(Player player, BlessInstance instance, AttacksByGrade attacksByGrade) : BlessingEffect(player, instance), IUpdatableBuff
{
    const float UsualSeconds = 1.25f;

    BlessingClock _clock;
    float _throwInterval;

    protected override void Begin() { }

    protected override void RecalculateStats() => _throwInterval = ValueOf(BlessTag.Time) ?? UsualSeconds;

    public void Update(float deltaTime)
    {
        if (!Hero.IsHoldingActiveSkill) _clock.Restart();
        else if (_clock.Tick(deltaTime, _throwInterval)) Throw();
    }

    void Throw()
    {
        Hero.AttackSystem?.GenerateAttack(attacksByGrade.For(Instance), Hero);
        Sfx.PlayAt(SfxId.Blessing_Javelin, CellPlace);
        FlashIcon();
    }
}
