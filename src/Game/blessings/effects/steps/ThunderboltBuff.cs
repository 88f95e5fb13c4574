public sealed class ThunderboltBuff : BlessBuff
{
    public required int mostInRoom;
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveThunderboltEffect(player, instance, this);
}

/// <summary>
/// From time to time lightning strikes, as soon as there is an enemy. The number of bolts in each room is limited.
/// </summary>
public sealed class ActiveThunderboltEffect(Player player, BlessInstance instance, ThunderboltBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    BlessingClock _clock;
    float _currentTime;

    protected override void Begin() =>
        OnRoomEnter(() =>
        {
            Instance.customStateValue = buff.mostInRoom;
            _clock.Restart();
        });

    protected override void RecalculateStats() => _currentTime = ValueOf(BlessTag.Time);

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
        AttackData bolt = buff.attacksByGrade.For(Instance);
        Hero.AttackSystem.GenerateAttack(bolt, Hero, PowerFor(bolt));
        // Players can write any number into the file.
        Instance.customStateValue = Math.Min((int)Instance.customStateValue, buff.mostInRoom) - 1;
        FlashIcon();
    }
}
