using Engine;

/// <summary>
/// Hit points, shield and side of a character. Taking damage, healing, a changed maximum, immortality and the long health of
/// raid bosses have files of their own.
/// </summary>
public partial class HealthSystem : Component, IDamageable
{
    public Faction faction;

    /// <summary>Where damage numbers appear.</summary>
    public SceneObject? damageNumberAnchor { get; set; }
    public SceneObject DamageNumberAnchor => damageNumberAnchor ?? Object;

    public virtual Faction Faction => faction;
    public virtual bool IsHittable => CurrentHp > 0;
    public virtual float CurrentDurability => CurrentHp;
    public virtual float MaxDurability => MaxHp;

    public int CurrentHp { get; private set; }
    public int CurrentShield { get; private set; }
    public int MaxHp => 0;
    public double HealthRatio => 0;
    public bool IsInitialized => false;

    /// <summary>The health now, before and at most.</summary>
    public event Action<int, int, int>? OnHealthChanged;
    public event Action<int>? OnShieldChanged;
    public event Action? OnDied;

    /// <param name="getDefenceChanceFunc">The part of all hits that is blocked.</param>
    /// <param name="extendedBossMaxHpProvider">Only for raid bosses.</param>
    public void Initialize(Func<float> getMaxHpFunc, Func<float>? getDefenceChanceFunc = null, Func<float>? initialShieldProvider = null,
        Func<long>? extendedBossMaxHpProvider = null) { }

    public void ChangeFaction(Faction newFaction) => faction = newFaction;
}
