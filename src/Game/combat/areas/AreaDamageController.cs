using Engine;

/// <summary>
/// Remembers who stands in a lasting area, and ends it when its time is over. No template here has one, but those of
/// others may.
/// </summary>
public sealed class AreaDamageController : Component
{
    readonly HashSet<IDamageable> _targetsInArea = [];
    IAttacker? _attacker;
    double _end;

    /// <summary>All of another side who are in the area and could be hit when they came.</summary>
    public IReadOnlyCollection<IDamageable> TargetsInArea => _targetsInArea;

    public AttackRecipe Recipe { get; private set; }
    public AttackInstance? AttackInstance { get; private set; }

    /// <param name="tickInterval">Changes nothing: whoever asks for those in the area chooses his own time.</param>
    public void Setup(
        IAttacker attacker,
        AttackRecipe attackRecipe,
        AttackInstance? attackInstance,
        float duration,
        float tickInterval
    )
    {
        _attacker = attacker;
        Recipe = attackRecipe;
        AttackInstance = attackInstance;
        _end = Clock.Time + duration;
    }

    protected override void Created()
    {
        foreach (Component part in Object.Components)
            if (part is Shape shape)
            {
                shape.ContactBegan += Enter;
                shape.ContactEnded += Leave;
            }
    }

    protected override void Update()
    {
        if (_attacker is not null && Clock.IsOver(_end))
            Object.Destroy();
    }

    protected override void Destroyed() => _targetsInArea.Clear();

    void Enter(Shape other)
    {
        if (other.Object.Get<IDamageable>() is { IsHittable: true } target && target.Faction != _attacker?.Faction)
            _targetsInArea.Add(target);
    }

    void Leave(Shape other)
    {
        if (other.Object.Get<IDamageable>() is { } target)
            _targetsInArea.Remove(target);
    }
}
