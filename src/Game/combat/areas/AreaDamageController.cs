using Engine;

/// <summary>
/// Remembers who stands in a lasting area, and destroys it when its time is over. No template of this game uses it; it
/// is there for others who build on the game.
/// </summary>
public sealed class AreaDamageController : Component
{
    readonly HashSet<IDamageable> _targetsInArea = [];
    IAttacker? _attacker;
    double _end;

    /// <summary>Opponents who are in the area, and could be hit when they entered it.</summary>
    public IReadOnlyCollection<IDamageable> TargetsInArea => _targetsInArea;

    public AttackRecipe Recipe { get; private set; }
    public AttackInstance? AttackInstance { get; private set; }

    /// <param name="tickInterval">
    /// Has no effect: callers decide themselves how often they ask for <see cref="TargetsInArea"/>.
    /// </param>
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
