using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine;

/// <summary>
/// The ground on which effects stand. What they listen to, run, add to attacks and change in stats goes with them, and
/// once they have ended they start nothing more.
/// </summary>
public abstract partial class BlessingEffect : IActiveBuffEffect
{
    readonly List<Action> _endings = [];
    readonly List<Routine> _routines = [];
    Routine? _boost;
    double _nextTurn;

    protected BlessingEffect(Player player, BlessInstance instance)
    {
        (Hero, Instance) = (player, instance);
        Begin();
        RecalculateStats();
        Listen(() => instance.OnGradeUpgraded += RecalculateStats, () => instance.OnGradeUpgraded -= RecalculateStats);
    }

    protected Player Hero { get; }
    protected BlessInstance Instance { get; }
    protected bool HasEnded { get; private set; }

    protected Vector3 Place => new(Hero.Object.Position, 0);

    /// <summary>The middle of the hero's cell, also while it is on its way into it.</summary>
    protected Vector2 CellPlace => Hero.ThisGrid is { } cell ? new(cell.x, cell.y) : Hero.Object.Position;

    /// <summary>The way that the hero faces, of length 1.</summary>
    protected Vector3 Facing => DirUtil.DirectionToVector3(Hero.Direction);

    public void CleanUp()
    {
        if (HasEnded)
            return;
        HasEnded = true;
        foreach (Action end in _endings)
            end();
        foreach (Routine routine in _routines.ToArray())
            routine.Stop();
        Hero.AttributeSystem.RemoveAllModifiersFromSource(this);
        Hero.AttributeSystem.ForceRecalculate();
    }

    /// <summary>Called once, before the values are read.</summary>
    protected abstract void Begin();

    /// <summary>Reads its values anew: its tags or grades have changed.</summary>
    protected abstract void RecalculateStats();

    protected void AtEnd(Action end) => _endings.Add(end);

    protected void Listen(Action begin, Action end)
    {
        begin();
        AtEnd(end);
    }

    /// <summary>The hero is stronger for a while. It ends what was begun so before, and the icon flashes.</summary>
    protected void Boost(IEnumerator steps)
    {
        _boost?.Stop();
        _boost = Run(steps);
        FlashIcon();
    }

    /// <summary>
    /// The enemy that was hit, also when the blow met a part of its body. None for the dead, and for pots and walls.
    /// </summary>
    protected static Enemy? EnemyOf(IDamageable? target) =>
        target?.Object is { IsAlive: true } struck && struck.GetInParents<Enemy>() is { IsDie: false } enemy
            ? enemy
            : null;

    /// <summary>
    /// The mark follows that life of the enemy. As a part of the body it would go on to the next one who gets the body.
    /// </summary>
    [return: NotNullIfNotNull(nameof(mark))]
    protected static SceneObject? Mark(Enemy enemy, SceneObject? mark)
    {
        mark?.Need<FollowingMark>().BeginFollow(enemy.Object);
        return mark;
    }

    /// <summary>The middle of its cell. Where it is, if it stands on none.</summary>
    protected static Vector3 CellOf(GridEntity who) => who.ThisGrid?.vector3Pos ?? new(who.Object.Position, 0);

    protected static bool Rolls(float chance) => Game.Of<IChance>().NextDouble() < chance;

    /// <summary>As <see cref="Rolls"/>, but the chance itself is enough.</summary>
    protected static bool RollsUpTo(float chance) => Game.Of<IChance>().Part() <= chance;

    /// <summary>
    /// A routine that ends with the blessing, and runs its `finally` blocks then. Null when the hero can do nothing.
    /// </summary>
    protected Routine? Run(IEnumerator steps)
    {
        if (HasEnded || Hero is not { IsAlive: true, IsActive: true })
            return null;
        _routines.RemoveAll(static routine => routine.HasEnded);
        Routine begun = Hero.Run(steps);
        if (!begun.HasEnded)
            _routines.Add(begun);
        return begun;
    }

    /// <summary>Waits for the next step with what a hit sets off, so that the hit is over first.</summary>
    protected void NextStep(Action then)
    {
        Run(Co_Then());

        IEnumerator Co_Then()
        {
            yield return null;
            then();
        }
    }

    /// <summary>
    /// Lets what would burst together with others burst after them. It sounds better, and no step has to count all
    /// their hits.
    /// </summary>
    protected void InTurn(Action burst)
    {
        const float SecondsBetween = 0.03f,
            LongWait = 0.4f,
            SecondsBetweenMany = 0.01f;
        double wait = Math.Max(0, _nextTurn - Hero.Clock.Time);
        // Where a whole crowd bursts, the last ones hurry.
        _nextTurn = Hero.Clock.Time + wait + (wait > LongWait ? SecondsBetweenMany : SecondsBetween);
        if (wait > 0)
            Run(Co_Wait());
        else
            burst();

        IEnumerator Co_Wait()
        {
            yield return Wait.Seconds((float)wait);
            burst();
        }
    }

    /// <summary>Seen until the blessing goes.</summary>
    protected SceneObject? Show(BlessEffectType effect, Vector2 place)
    {
        SceneObject? seen = Put(effect, place);
        Ref<SceneObject> meant = seen;
        AtEnd(() => Pool.Return(meant.Now));
        return seen;
    }

    /// <summary>Seen until its own template ends it, or whoever asked.</summary>
    protected static SceneObject? Put(BlessEffectType effect, Vector2 place, float angle = 0) =>
        ObjectPoolManager.Instance.Get<Effect>((int)effect, place, angle, EffectCategory.Bless);

    /// <summary>As <see cref="Put"/>, on the hero.</summary>
    protected SceneObject? ShowOnHero(BlessEffectType effect) =>
        ObjectPoolManager.Instance.Get<Effect>((int)effect, Hero.Object, EffectCategory.Bless);

    /// <summary>
    /// Where something strikes that finds nobody. When the hero is shut in between walls, that is its own cell.
    /// </summary>
    /// <param name="radius">In cells, to each side of the hero.</param>
    protected Grid? PickEmptyCell(int radius)
    {
        const int MostTries = 10;
        IChance chance = Game.Of<IChance>();
        for (int tries = 0; tries < MostTries && Hero.ThisGrid is { } own; tries++)
            if (
                GridRepository.Instance.GetGridAt(own.x + Offset(), own.y + Offset()) is
                { GridTile: not null, GridEntity: null } empty
            )
                return empty;
        return Hero.ThisGrid;

        int Offset() => chance.Next(-radius, radius + 1);
    }

    /// <summary>Where the blessing can lay something down. Never under the hero.</summary>
    protected Grid? PickFreeCell(RoomController room) => PickFreeCells(room, 1) is [var cell] ? cell : null;

    /// <summary>As <see cref="PickFreeCell"/>, for several things. There may be fewer.</summary>
    protected List<Grid> PickFreeCells(RoomController room, int count)
    {
        List<Grid> free = room.GetBlessingSpawnGrids();
        free.Remove(Hero.ThisGrid!); // Nothing is removed for a hero without a cell.
        return Game.Of<IChance>().PickSome(free, count);
    }

    protected void FlashIcon() => EventManager.Instance.BroadcastBlessingEffect(Instance.BaseData.itemIcon);
}
