/*
 * About every quarter of a second Look sorts the eligible enemies in range by distance, cuts the
 * links to those no longer among them and gives free places to the nearest unguarded ones. Guard
 * and Cut are a pair: whatever Guard sets on an enemy, Cut takes back. A link lasts while its
 * target stays eligible, so a nearer enemy that comes later doesn't push it out. Between looks
 * Update only stretches the lines.
 */
using System.Numerics;
using Engine;

/// <summary>Reduces the damage that the nearest enemies take. Lines connect it to them.</summary>
sealed class CommanderElite(Enemy enemy) : EliteRule(enemy)
{
    const int Range = 5,
        MostLinks = 2;
    const float LookSeconds = 0.25f,
        DamageReduction = 0.5f;

    readonly List<Link> _links = [];
    readonly List<Enemy> _near = [];
    double _nextLook;

    public override EliteVariantType Variant => EliteVariantType.Commander;
    protected override string Aura => "commander-aura";

    public override void End()
    {
        base.End();
        // Backwards, because Cut removes the entry from the list.
        for (int i = _links.Count - 1; i >= 0; i--)
            Cut(i);
    }

    /// <summary>Called when the guarded enemy has died or is reset.</summary>
    public void Release(Enemy guarded) => Cut(_links.FindIndex(link => link.Target == guarded));

    protected override void Update()
    {
        if (Enemy.Clock.IsOver(_nextLook))
        {
            _nextLook = Enemy.Clock.Time + LookSeconds;
            Look();
        }
        foreach (Link link in _links)
            link.Line.Stretch();
    }

    void Look()
    {
        FindNear();
        for (int i = _links.Count - 1; i >= 0; i--)
            if (!_near.Contains(_links[i].Target))
                Cut(i);
        // _near also holds those that this one already guards. Their Commander isn't null, so they
        // aren't linked twice.
        foreach (Enemy one in _near)
            if (_links.Count < MostLinks && one.Commander is null)
                Guard(one);
    }

    void FindNear()
    {
        _near.Clear();
        IReadOnlyList<Enemy> all = GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [];
        for (int i = 0; i < all.Count; i++)
        {
            Enemy one = all[i];
            if (
                one == Enemy
                || one.Commander is { } other && other != this
                || DistanceTo(one) > Range
                // A line into a closed secret room would reveal who hides there.
                || !RoomController.IsEnemyValidCombatTarget(one)
            )
                continue;
            // Moves forward past those that are farther away, so _near stays sorted from the
            // nearest on.
            int at = _near.Count;
            while (at > 0 && IsNearer(one, _near[at - 1]))
                at--;
            _near.Insert(at, one);
        }
    }

    bool IsNearer(Enemy one, Enemy other) =>
        DistanceTo(one) != DistanceTo(other)
            ? DistanceTo(one) < DistanceTo(other)
            : Vector2.DistanceSquared(one.Object.Position, Enemy.Object.Position)
                < Vector2.DistanceSquared(other.Object.Position, Enemy.Object.Position);

    /// <summary>
    /// A diagonal step counts as one: 3 columns and 4 rows apart makes 4, which is within Range. If
    /// either has no cell, the result lies beyond the range.
    /// </summary>
    int DistanceTo(Enemy other) =>
        Enemy.ThisGrid is { } own && other.ThisGrid is { } its
            ? Math.Max(Math.Abs(own.x - its.x), Math.Abs(own.y - its.y))
            : int.MaxValue;

    void Guard(Enemy one)
    {
        one.Commander = this;
        one.AttributeSystem.AddModifier(
            StatType.DamageReductionRate,
            new(DamageReduction, ModifierType.Const, this, StatModifierLayer.Run)
        );
        _links.Add(new(one, new(Enemy, one), Attach("command-shield", one)));
    }

    void Cut(int at)
    {
        Link link = _links[at];
        _links.RemoveAt(at);
        // With this cleared, any commander, this one too, can guard it again at a later look.
        link.Target.Commander = null;
        link.Target.AttributeSystem.RemoveAllModifiersFromSource(this);
        Pool.Return(link.Shield.Now);
        link.Line.Cut();
    }

    /// <param name="Target">Always released before its life ends, so no Ref is needed.</param>
    readonly record struct Link(Enemy Target, GuardLine Line, Ref<SceneObject> Shield);
}
