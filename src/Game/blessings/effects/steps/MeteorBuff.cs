using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class MeteorBuff : BlessBuff
{
    public required int mostInRoom;

    /// <summary>Without enemies, meteors fall at most this far from the hero, in cells to each side.</summary>
    public required int emptyRadius;
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMeteorEffect(player, instance, this);
}

/// <summary>
/// From time to time meteors fall on enemies, or near the hero if there are none. Their number in each room is limited.
/// </summary>
public sealed class ActiveMeteorEffect(Player player, BlessInstance instance, MeteorBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const int Spent = -1;

    readonly Summoner _summoner = new(player, instance);
    readonly List<Enemy> _living = [];
    BlessingClock _clock;
    float _dropInterval;
    int _count;

    /// <summary>How many are left for this room. Below 0 after a last volley that was larger than the rest.</summary>
    int Charges
    {
        get => (int)Instance.customStateValue;
        set => Instance.customStateValue = value;
    }

    protected override void Begin()
    {
        // Players can write any number into the file.
        Charges = Charges == 0 ? buff.mostInRoom : Math.Min(Charges, buff.mostInRoom);
        OnRoomEnter(() =>
        {
            Charges = buff.mostInRoom;
            _clock.Restart();
        });
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats()
    {
        _dropInterval = ValueOf(BlessTag.Time);
        _count = CountOf(BlessTag.Scale);
    }

    public void Update(float deltaTime)
    {
        if (Charges >= 1 && _clock.Tick(deltaTime, _dropInterval))
            Drop();
    }

    void Drop()
    {
        CombatTargets.InRoom(_living);
        AttackData meteor = buff.attacksByGrade.For(Instance);
        float power = PowerPercentFor(meteor);
        for (int i = 0; i < _count; i++)
        {
            Vector3 place = PickPlace();
            _summoner.Bring(
                (strength, _) =>
                {
                    Sfx.PlayAt(SfxId.Blessing_Meteor_Spawn, new(place.X, place.Y));
                    _summoner.Send(meteor, strength, place, place, power: power, origin: Hero);
                }
            );
            Charges--;
        }
        // 0 is the value of a new blessing, so a resumed run would fill it up again.
        if (Charges == 0)
            Charges = Spent;
        FlashIcon();
    }

    Vector3 PickPlace() =>
        _living.Count > 0
            ? new(Game.Of<IChance>().Pick(_living).Object.Position, 0)
            : PickEmptyCell(buff.emptyRadius)?.vector3Pos ?? Place;
}
