using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Base class of the effects of blessings. Everything that an effect begins through its methods (listening to events,
/// routines, changes of attacks and stats) ends together with the effect.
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

    /// <summary>The middle of the hero's cell, even while he is still moving into it.</summary>
    protected Vector2 CellPlace => Hero.ThisGrid is { } cell ? new(cell.x, cell.y) : Hero.Object.Position;

    /// <summary>The direction in which the hero looks, of length 1.</summary>
    protected Vector3 Facing => DirUtil.DirectionToVector3(Hero.Direction);

    public void CleanUp()
    {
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

    /// <summary>Called when tags or grades have changed, to read the values again.</summary>
    protected abstract void RecalculateStats();

    protected void AtEnd(Action end) => _endings.Add(end);

    protected void Listen(Action begin, Action end)
    {
        begin();
        AtEnd(end);
    }

    /// <summary>Runs a temporary bonus for the hero and flashes the icon. The previous one is ended first.</summary>
    protected void Boost(IEnumerator steps)
    {
        _boost?.Stop();
        _boost = Run(steps);
        FlashIcon();
    }

    /// <summary>
    /// The living enemy that was hit, even if the blow met only a part of its body. Null for dead enemies, pots and
    /// walls.
    /// </summary>
    protected static Enemy? EnemyOf(IDamageable? target) =>
        target?.Object is { IsAlive: true } struck && struck.GetInParents<Enemy>() is { IsDie: false } enemy
            ? enemy
            : null;

    /// <summary>
    /// Lets a mark follow the enemy. It isn't attached to the body, since the pool gives the same body to another enemy
    /// later.
    /// </summary>
    protected static SceneObject Mark(Enemy enemy, SceneObject mark)
    {
        mark.Need<FollowingMark>().BeginFollow(enemy.Object);
        return mark;
    }

    /// <summary>The middle of its cell, or its position if it stands on none.</summary>
    protected static Vector3 CellOf(GridEntity who) => who.ThisGrid?.vector3Pos ?? new(who.Object.Position, 0);

    protected static bool Rolls(float chance) => Game.Of<IChance>().NextDouble() < chance;

    /// <summary>As <see cref="Rolls"/>, but a roll that equals the chance counts too.</summary>
    protected static bool RollsUpTo(float chance) => Game.Of<IChance>().Part() <= chance;

    /// <summary>
    /// Starts a routine that ends together with the effect. Null if the effect has ended, or the hero is switched off.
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

    /// <summary>
    /// Does something in the next step, so that the current hit is dealt with completely before that.
    /// </summary>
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
    /// Spreads explosions of the same step over the next moments. That sounds better, and no single step has to work
    /// out all their hits.
    /// </summary>
    protected void InTurn(Action burst)
    {
        const float SecondsBetween = 0.03f,
            LongWait = 0.4f,
            SecondsBetweenMany = 0.01f;
        double wait = Math.Max(0, _nextTurn - Hero.Clock.Time);
        // With many waiting, the gaps become shorter.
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

    /// <summary>Shows something until the effect ends.</summary>
    protected SceneObject Show(BlessEffectType effect, Vector2 place)
    {
        SceneObject seen = Put(effect, place);
        Ref<SceneObject> meant = seen;
        AtEnd(() => Pool.Return(meant.Now));
        return seen;
    }

    /// <summary>Shows something that ends by itself, or that the caller returns to the pool.</summary>
    protected internal static SceneObject Put(BlessEffectType effect, Vector2 place, float angle = 0) =>
        ObjectPoolManager.Instance.Get<Effect>((int)effect, place, angle, EffectCategory.Bless)
        ?? throw NotInCatalog(effect);

    /// <summary>As <see cref="Put"/>, on the hero.</summary>
    protected SceneObject ShowOnHero(BlessEffectType effect) => ShowOn(Hero.Object, effect);

    /// <summary>As <see cref="Put"/>, on some part of the hero.</summary>
    protected static SceneObject ShowOn(SceneObject part, BlessEffectType effect) =>
        ObjectPoolManager.Instance.Get<Effect>((int)effect, part, EffectCategory.Bless) ?? throw NotInCatalog(effect);

    /// <summary>
    /// A random empty cell near the hero, for attacks that find no target. The hero's own cell if none is found.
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

    /// <summary>
    /// A random free cell where the blessing can put something down for the hero, never the one under him.
    /// </summary>
    protected Grid? PickFreeCell(RoomController room) => PickFreeCells(room, 1) is [var cell] ? cell : null;

    /// <summary>As <see cref="PickFreeCell"/>, for several things. There may be fewer cells than that.</summary>
    protected List<Grid> PickFreeCells(RoomController room, int count)
    {
        List<Grid> free = room.GetBlessingSpawnGrids();
        free.Remove(Hero.ThisGrid!); // Nothing is removed for a hero without a cell.
        // Some corners are walled up although they hide no elevator.
        FreeCells.DropUnreachable(free);
        return Game.Of<IChance>().PickSome(free, count);
    }

    protected void FlashIcon() => EventManager.Instance.BroadcastBlessingEffect(Instance.BaseData.itemIcon);

    static InvalidOperationException NotInCatalog(BlessEffectType effect) =>
        new($"The catalog of effects has nothing to show for {effect}.");
}
