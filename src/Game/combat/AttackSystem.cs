using Engine;

/// <summary>All attacks that somebody can make. Registering them is here; timing, generation and hits have files of their own.</summary>
public partial class AttackSystem : Component, IAttacker
{
    /// <summary>The areas that hit at once, and what carries the other attacks.</summary>
    public Template? attackCollider, attackModuler;

    public AttackData[] initTimeBasedAttacks = [];
    public AttackData[] initEventBasedAttacks = [];
    public AttackData[] initActionBasedAttacks = [];
    public Faction faction;

    public Character? Owner { get; private set; }
    public Faction Faction => faction;

    /// <summary>The action attack that was granted last.</summary>
    public AttackData? currentActionAttack { get; set; }

    /// <summary>From the lightning sword to what carries its lightning.</summary>
    public object? PendingLightningSwordPrimaryTarget { get; set; }
    public int PendingLightningSwordMaxChain { get; set; } = -1;

    public void Initialize(Func<float> getAtkDmg, Func<float> getCritRate, Func<float> getCritDmg, Character? owner) => Owner = owner;

    public void ChangeFaction(Faction newFaction) => faction = newFaction;

    public void RegisterAttack(AttackType attackType, AttackData? data) { }
    public void UnRegisterAttack(AttackType attackType, AttackData? data) { }
    public AttackInstance? GetAttackInstance(AttackData? data) => null;
    public void RegisterAttackModifier(AttackData data, AttackModifier modifier) { }
    public void UnregisterModifiersBySource(AttackData data, object source) { }
}
