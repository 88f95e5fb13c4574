using System.Collections;
using Audio.SFX;
using Engine;

public sealed class LaserBuff : BlessBuff
{
    public required AttackData attackData;

    /// <summary>Chooses the rows that are hit. The beam itself belongs to the attack.</summary>
    public required LaserLineTargetingModule laserTargetingModule;

    /// <summary>The time between two beams of a volley.</summary>
    public required float secondsBetween;

    /// <summary>Without enemies, beams hit a cell at most this far from the hero, in cells to each side.</summary>
    public required int emptyRadius;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLaserEffect(player, instance, this);
}

/// <summary>From time to time beams burn whole rows, those of the nearest enemies first.</summary>
public sealed class ActiveLaserEffect(Player player, BlessInstance instance, LaserBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    BlessingClock _clock;
    float _currentTime;
    int _beams;
    Routine? _volley;

    protected override void Begin() => OnRoomEnter(() => _clock.Restart(), alsoResumed: true);

    protected override void RecalculateStats()
    {
        _currentTime = ValueOf(BlessTag.Time);
        _beams = CountOf(BlessTag.Scale);
    }

    public void Update(float deltaTime)
    {
        if (!_clock.Tick(deltaTime, _currentTime))
            return;
        FlashIcon();
        _volley?.Stop();
        _volley = Run(Co_Fire(_beams));
    }

    IEnumerator Co_Fire(int beams)
    {
        for (int i = 0; i < beams; i++)
        {
            if (i > 0)
                yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(buff.secondsBetween));
            if (FindMiddle(i) is { } middle)
                Fire(middle);
        }
    }

    void Fire(Grid middle)
    {
        Sfx.PlayAt(SfxId.Blessing_Laser_Activate, new(middle.x, middle.y));
        Hero.AttackSystem.GenerateAttack(buff.attackData, Hero, PowerFor(buff.attackData), new([middle.vector3Pos]));
    }

    /// <summary>
    /// Each beam is meant for another enemy. If there are fewer, the remaining beams all go to the last one.
    /// </summary>
    Grid? FindMiddle(int beam) =>
        buff.laserTargetingModule.FindNearestEnemyCenterGrids(Hero, beam + 1) is [.., var nearest]
            ? nearest
            : PickEmptyCell(buff.emptyRadius);
}
