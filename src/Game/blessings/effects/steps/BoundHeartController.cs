using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>A heart that drifts after the hero. While he stands in it, it beats and he strikes harder.</summary>
public sealed class BoundHeartController : Component
{
    /// <summary>How fast it follows: the fraction of the distance to the hero that it covers in a second.</summary>
    public float speed = 2;

    /// <summary>In cells, for a heart of the usual size.</summary>
    public float radius = 0.8f;
    public required SceneObject heart;

    const float BeatsPerSecond = 1.6f,
        Beat = 0.14f;

    Ref<Player> _owner;
    float _attackBonus,
        _scale;
    double _beatsSince;
    bool _isActive;

    public bool IsDuplicateSpawn { get; private set; }

    /// <summary>
    /// How far to the right of the hero it hovers, in cells, so that two hearts don't cover each other.
    /// </summary>
    public float Aside { get; set; }

    public void Initialize(Player owner, bool isDuplicateSpawn)
    {
        (_owner, IsDuplicateSpawn) = (owner, isDuplicateSpawn);
        owner.OnTeleported += SnapToOwnerImmediate;
    }

    public void UpdateStats(float attackPercent, float heartScale)
    {
        _attackBonus = attackPercent;
        _scale = heartScale;
        Object.LocalScale = new(heartScale);
        if (_isActive)
            SetBonus(_attackBonus);
    }

    protected override void Update()
    {
        if (_owner.Now is not { } owner)
            return;
        Vector2 goal = owner.Object.Position + new Vector2(Aside, 0);
        Object.Position = Vector2.Lerp(Object.Position, goal, speed * Clock.Delta);
        bool isInside = Vector2.Distance(Object.Position, goal) <= radius * _scale;
        if (isInside != _isActive)
            Switch(isInside);
        heart.LocalScale = new(
            _isActive
                ? 1 + Beat * MathF.Max(0, MathF.Sin((float)(Clock.Time - _beatsSince) * MathF.Tau * BeatsPerSecond))
                : 1
        );
    }

    protected override void Disabled()
    {
        SetBonus(0);
        _owner.Now?.OnTeleported -= SnapToOwnerImmediate;
        (_owner, _isActive, Aside) = (default, false, 0);
    }

    void Switch(bool isActive)
    {
        (_isActive, _beatsSince) = (isActive, Clock.Time);
        SetBonus(isActive ? _attackBonus : 0);
        if (isActive)
            Sfx.PlayAt(SfxId.Blessing_BoundHeart_Activate, Object.Position);
    }

    void SetBonus(float part)
    {
        if (_owner.Now?.AttributeSystem is not { } stats)
            return;
        stats.RemoveAllModifiersFromSource(this);
        if (part != 0)
            stats.AddModifier(StatType.Attack, new(part, ModifierType.Percent, this, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    void SnapToOwnerImmediate()
    {
        if (_owner.Now is { } owner)
            Object.Position = owner.Object.Position;
    }
}
