using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Shadow marks. At most one is on a foe, and from the third breakthrough on many lie on the floor. A great shuriken
/// flies to each of them after a while, or when the marked foe is hit again.
/// </summary>
public sealed partial class PlayerShinobi
{
    /// <summary>How often a hit of her skill leaves one, from 0 to 1, and how long it waits.</summary>
    public required float markChance,
        markSeconds;

    /// <summary>After how many hits marks are scattered over the floor, and how many cells away at most.</summary>
    public required int breakthrough3Hits,
        breakthrough3Cells;
    public required Template shadowMarkFxPrefab;
    public required AttackData shadowFinisherAttack;
    public Vector2 shadowMarkFootOffset = new(0, -0.15f);

    /// <summary>In seconds.</summary>
    public float gridMarkTravelDuration = 0.35f;
    public int breakthrough3GridMarkCount = 10;

    readonly List<ShadowMark> _marks = [];
    ShadowMark? _markOnFoe;

    StackCounter SkillHits => field ??= new(this);

    /// <summary>From the last breakthrough on the shadow comes back and hits again.</summary>
    public bool ShouldEnableShadowFinisherBoomerang(AttackData attackData) =>
        attackData == shadowFinisherAttack && BreakthroughLevel >= 5;

    /// <summary>False: the shuriken flies on through the mark instead of ending there.</summary>
    public bool ShouldEnableShadowFinisherFlyToMark(AttackData attackData) => false;

    void HitBySkill(AttackData attack, Enemy struck, DamageInfo hit)
    {
        if (hit.DamageToHealth > 0 && _skillWaves.TryCount(attack, hit.HitWaveSerial))
            CountSkillHit();
        if (_markOnFoe is { } mark && mark.Foe.Now == struck)
        {
            if (struck.IsDie)
                Remove(mark);
            else
                Finish(mark);
        }
        if (!struck.IsDie && Game.Of<IChance>().NextDouble() < markChance)
            Mark(struck);
    }

    void CountSkillHit()
    {
        if (BreakthroughLevel < 3)
            return;
        SkillHits.Gain(breakthrough3Hits);
        if (SkillHits.Count < breakthrough3Hits)
            return;
        SkillHits.Clear();
        ScatterMarks();
    }

    void Mark(Enemy foe)
    {
        if (_markOnFoe is { } old)
            Remove(old);
        _markOnFoe = new() { Foe = foe };
        Place(_markOnFoe).Initialize(foe.Object, shadowMarkFootOffset);
        _markOnFoe.Timer = Run(Co_Wait(_markOnFoe));
    }

    /// <summary>Lays new marks on the floor. Older ones that still lie there strike first.</summary>
    void ScatterMarks()
    {
        if (ThisGrid is not { } middle)
            return;
        foreach (ShadowMark old in _marks.FindAll(mark => mark.Cell is not null))
            Finish(old);
        List<Grid> cells = GridQuery.GetMatrixGrids(middle, breakthrough3Cells + 1, cell =>
            cell is { GridTile: not null, GridEntity: not Wall }
        );
        Game.Of<IChance>().Shuffle(cells);
        foreach (Grid cell in cells.Take(breakthrough3GridMarkCount))
        {
            var mark = new ShadowMark { Cell = cell };
            Place(mark).BeginMoveToWorldPosition(Object.Position, PlaceOf(cell), gridMarkTravelDuration);
            mark.Timer = Run(Co_Wait(mark));
        }
    }

    ShinobiShadowMarkController Place(ShadowMark mark)
    {
        SceneObject seen = Pool.Get(shadowMarkFxPrefab, Object.Position);
        mark.Seen = seen;
        _marks.Add(mark);
        return seen.Need<ShinobiShadowMarkController>();
    }

    IEnumerator Co_Wait(ShadowMark mark)
    {
        double end = Clock.Time + markSeconds + (mark.Cell is null ? 0 : gridMarkTravelDuration);
        while (!Clock.IsOver(end))
        {
            yield return null;
            if (!IsDie && mark.IsStanding)
                continue;
            Remove(mark);
            yield break;
        }
        Finish(mark);
    }

    /// <summary>The mark stays until the shuriken is there.</summary>
    void Finish(ShadowMark mark)
    {
        if (mark.IsPending)
            return;
        mark.IsPending = true;
        mark.Timer.Stop();
        if (IsDie || !mark.IsStanding)
        {
            Remove(mark);
            return;
        }
        AttackModifier[] bonuses = BreakthroughLevel >= 1 ? [new(this, BonusType.OnetimeCritical, 1)] : [];
        Vector3 from = new(Object.Position, 0);
        AttackSystem.SendOut(
            AttackSystem.Prepare(shadowFinisherAttack, this, mark.Foe.Now?.Object, mark.Place, from, bonuses) with
            {
                HitWaveSerial = AttackSystem.InstanceFor(shadowFinisherAttack).BeginHitWave(),
                OnShadowFinisherArrival = () => Remove(mark),
            }
        );
    }

    void MarkIsStruck(Enemy struck)
    {
        if (_markOnFoe is { IsPending: true } mark && mark.Foe.Now == struck)
            Remove(mark);
    }

    void Remove(ShadowMark mark)
    {
        if (!_marks.Remove(mark))
            return;
        if (_markOnFoe == mark)
            _markOnFoe = null;
        mark.Timer.Stop();
        Pool.Return(mark.Seen.Now);
    }

    void ForgetCellMarks()
    {
        SkillHits.Clear();
        foreach (ShadowMark mark in _marks.FindAll(mark => mark.Cell is not null))
            Remove(mark);
    }

    void ForgetMarks()
    {
        ForgetCellMarks();
        if (_markOnFoe is { } mark)
            Remove(mark);
    }

    /// <summary>A mark on a foe, or on a cell.</summary>
    sealed class ShadowMark
    {
        public Ref<Enemy> Foe;
        public Grid? Cell;
        public Ref<SceneObject> Seen;
        public Routine Timer = null!; // Set as soon as the mark is placed.

        /// <summary>The shuriken for this mark is on its way.</summary>
        public bool IsPending;

        /// <summary>The room of the mark. From another one its shuriken would only fly at a wall.</summary>
        readonly RoomController? _room = GameManager.Instance.CurrentRoom;

        public bool IsStanding =>
            Seen.Now is not null
            && _room == GameManager.Instance.CurrentRoom
            && (Cell is not null || Foe.Now is { IsDie: false });

        // Asked only while it is standing.
        public Vector3 Place => Cell?.vector3Pos ?? new(Foe.Now!.Object.Position, 0);
    }
}
