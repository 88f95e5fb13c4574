using Engine;

/// <summary>A square of cells in which the hero moves and strikes faster, and enemies slower.</summary>
public sealed class ChronologicalAuraBehavior : Component
{
    const float CheckInterval = 0.2f;

    /// <summary>Fractions of their speed.</summary>
    public required float heroFaster,
        enemiesSlower;

    /// <summary>In cells, to each side of the middle one.</summary>
    public required int radius;

    readonly List<Ref<Character>> _changed = [];
    readonly List<Character> _inside = [];
    Ref<Player> _owner;
    Grid _auraGrid = null!; // Initialize sets it.
    float _sinceCheck;
    double _end;

    public void Initialize(Player owner, Grid auraGrid, float duration)
    {
        _owner = owner;
        _auraGrid = auraGrid;
        _sinceCheck = 0;
        _end = Clock.Time + BlessingTimeHelper.GetScaledDuration(duration);
        Sync();
    }

    /// <summary>Whether an aura around that cell would share a cell with this one.</summary>
    public bool Overlaps(Grid cell) =>
        Math.Abs(_auraGrid.x - cell.x) <= 2 * radius && Math.Abs(_auraGrid.y - cell.y) <= 2 * radius;

    protected override void Update()
    {
        _sinceCheck += Clock.Delta;
        if (_sinceCheck >= CheckInterval)
        {
            _sinceCheck -= CheckInterval;
            Sync();
        }
        if (Clock.IsOver(_end))
            Pool.Return(Object);
    }

    protected override void Disabled()
    {
        foreach (Ref<Character> changed in _changed)
            Release(changed);
        _changed.Clear();
    }

    /// <summary>Changes the speed of everybody who has come in, and restores it for those who have left.</summary>
    void Sync()
    {
        CollectInside();
        for (int i = _changed.Count - 1; i >= 0; i--)
        {
            if (_changed[i].Now is { } who && _inside.Contains(who))
                continue;
            Release(_changed[i]);
            _changed.RemoveAt(i);
        }
        foreach (Character who in _inside)
            if (!_changed.Contains(who))
                Change(who);
        _inside.Clear();
    }

    void Change(Character who)
    {
        float speed = who is Player ? heroFaster : -enemiesSlower;
        foreach (StatType stat in (ReadOnlySpan<StatType>)[StatType.MoveSpeed, StatType.AttackSpeed])
            who.AttributeSystem.AddModifier(stat, new(speed, ModifierType.Percent, this, StatModifierLayer.Run));
        who.AttributeSystem.ForceRecalculate();
        _changed.Add(who);
    }

    void CollectInside()
    {
        if (
            _owner.Now is { ThisGrid: { } stands } owner
            && Math.Abs(stands.x - _auraGrid.x) <= radius
            && Math.Abs(stands.y - _auraGrid.y) <= radius
        )
            _inside.Add(owner);
        foreach (Grid cell in new CellSquare(_auraGrid, radius))
            if (cell.GridEntity is Enemy { IsDie: false, IsDisciple: false } enemy && !_inside.Contains(enemy))
                _inside.Add(enemy);
    }

    void Release(Ref<Character> changed)
    {
        if (changed.Now?.AttributeSystem is not { } stats)
            return;
        stats.RemoveAllModifiersFromSource(this);
        stats.ForceRecalculate();
    }
}
