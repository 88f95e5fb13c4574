public sealed class ThunderboltBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveThunderboltEffect(player, instance, attacksByGrade);
}

/// <summary>Every so often lightning strikes, as soon as there is an enemy. Each room has only so much of it.</summary>
public sealed class ActiveThunderboltEffect(Player player, BlessInstance instance, AttacksByGrade attacksByGrade)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const int MaxChargesPerFloor = 10;

    BlessingClock _clock;
    float _currentTime;

    protected override void Begin() =>
        OnRoomEnter(() =>
        {
            Instance.customStateValue = MaxChargesPerFloor;
            _clock.Restart();
        });

    protected override void RecalculateStats() => Keep(BlessTag.Time, ref _currentTime);

    public void Update(float deltaTime)
    {
        if ((int)Instance.customStateValue < 1 || !_clock.Tick(deltaTime, _currentTime))
            return;
        if (CombatTargets.AreInRoom)
            Strike();
        else
            _clock.KeepReady(_currentTime);
    }

    void Strike()
    {
        AttackData bolt = attacksByGrade.For(Instance);
        Hero.AttackSystem.GenerateAttack(bolt, Hero, PowerFor(bolt));
        // Players can write any number into the file.
        Instance.customStateValue = Math.Min((int)Instance.customStateValue, MaxChargesPerFloor) - 1;
        FlashIcon();
    }
}
