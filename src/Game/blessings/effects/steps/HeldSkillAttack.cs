/// <summary>Base class for effects that attack at regular intervals while the hero holds his skill back.</summary>
public abstract class HeldSkillAttack(Player player, BlessInstance instance)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    BlessingClock _clock;
    float _seconds;

    public void Update(float deltaTime)
    {
        if (!Hero.IsHoldingActiveSkill)
            _clock.Restart();
        else if (_clock.Tick(deltaTime, _seconds))
            Attack();
    }

    protected abstract void Attack();

    protected override void Begin() { }

    protected override void RecalculateStats() => _seconds = ValueOf(BlessTag.Time);
}
