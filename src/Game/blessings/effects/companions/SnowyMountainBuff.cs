using Engine;

public sealed class SnowyMountainBuff : BlessBuff
{
    /// <summary>Lasts as long as an enemy stands in the snow, so it has no duration of its own.</summary>
    public required ConditionData frostbiteCondition;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSnowyMountainEffect(player, instance, this);
}

/// <summary>It snows around the hero, which slows down enemies.</summary>
public sealed class ActiveSnowyMountainEffect(Player player, BlessInstance instance, SnowyMountainBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float CheckInterval = 0.2f;

    readonly List<Ref<Enemy>> _affectedEnemies = [],
        _inside = [];
    readonly List<TiledSprite> _cells = [];
    float _checkTimer;

    /// <summary>The width of the snowy square, in cells.</summary>
    int _size;

    protected override void Begin()
    {
        FlashIcon();
        Fall();
        AtEnd(() =>
        {
            foreach (Ref<Enemy> enemy in _affectedEnemies)
                Release(enemy);
        });
    }

    protected override void RecalculateStats()
    {
        _size = CountOf(BlessTag.Scale);
        foreach (TiledSprite cells in _cells)
            cells.size = new(_size);
    }

    public void Update(float deltaTime)
    {
        _checkTimer += deltaTime;
        if (_checkTimer < CheckInterval)
            return;
        _checkTimer -= CheckInterval;
        Check();
    }

    void Fall()
    {
        SceneObject snow = Show(BlessEffectType.SnowyMountain, Hero.Object.Position);
        snow.Need<FollowingMark>().BeginFollow(Hero.Object);
        snow.GetAllInChildren(_cells, alsoInactive: true);
    }

    void Check()
    {
        _inside.Clear();
        foreach (Grid cell in new CellSquare(Hero.ThisGrid, _size / 2))
            if (cell.GridEntity is Enemy enemy && CombatTargets.IsFoe(enemy) && !_inside.Contains(enemy))
            {
                _inside.Add(enemy);
                if (!_affectedEnemies.Contains(enemy) && Chill(enemy))
                    _affectedEnemies.Add(enemy);
            }
        for (int i = _affectedEnemies.Count - 1; i >= 0; i--)
        {
            if (_inside.Contains(_affectedEnemies[i]))
                continue;
            Release(_affectedEnemies[i]);
            _affectedEnemies.RemoveAt(i);
        }
    }

    /// <summary>
    /// False if the condition was refused, as it is right after another frostbite. The next check tries again.
    /// </summary>
    bool Chill(Enemy enemy)
    {
        enemy.ConditionHandler.AddEffect(buff.frostbiteCondition, Hero, this, 0);
        return enemy.ConditionHandler.GetStatModifyingEffects().Any(condition => condition.Owner == this);
    }

    void Release(Ref<Enemy> enemy) => enemy.Now?.ConditionHandler.RemoveEffectsByOwner(this);
}
