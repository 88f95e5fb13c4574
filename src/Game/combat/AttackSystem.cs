using Engine;

/// <summary>
/// All attacks that somebody can make. Registering them is here; when they come, what a use becomes, its areas, its
/// looks, a hit and its damage have files of their own.
/// </summary>
public partial class AttackSystem : Component, IAttacker
{
    /// <summary>The areas that hit at once, and what carries the other attacks.</summary>
    public Template? attackCollider,
        attackModuler;

    public AttackData[] initTimeBasedAttacks = [];
    public AttackData[] initEventBasedAttacks = [];
    public AttackData[] initActionBasedAttacks = [];
    public Faction faction;

    // Few enough to look through, and always walked in the order in which they came.
    readonly List<AttackInstance> _timeBased = [],
        _eventBased = [],
        _actionBased = [];

    Func<float> _getAttackDamage = static () => 0,
        _getCriticalRate = static () => 0,
        _getCriticalDamage = static () => 1;

    public Character? Owner { get; private set; }
    public Faction Faction => faction;

    /// <summary>The action attack that was granted last.</summary>
    public AttackData? currentActionAttack { get; set; }

    /// <summary>From the lightning sword to what carries its lightning.</summary>
    public SceneObject? PendingLightningSwordPrimaryTarget { get; set; }

    /// <summary>In the same way; -1 for as many jumps as the attack says.</summary>
    public int PendingLightningSwordMaxChain { get; set; } = -1;

    /// <summary>Begins anew, with the attacks that its file names.</summary>
    public void Initialize(Func<float> getAtkDmg, Func<float> getCritRate, Func<float> getCritDmg, Character? owner)
    {
        StopRoutines();
        _timeBased.Clear();
        _eventBased.Clear();
        _actionBased.Clear();
        currentActionAttack = null;
        _activeHitWaveSerial = AttackInstance.NoHitWave;
        PendingLightningSwordPrimaryTarget = null;
        PendingLightningSwordMaxChain = -1;
        _getAttackDamage = getAtkDmg;
        _getCriticalRate = getCritRate;
        _getCriticalDamage = getCritDmg;
        Owner = owner;
        foreach (AttackData attack in initTimeBasedAttacks)
            RegisterAttack(AttackType.Time, attack);
        foreach (AttackData attack in initEventBasedAttacks)
            RegisterAttack(AttackType.Event, attack);
        foreach (AttackData attack in initActionBasedAttacks)
            RegisterAttack(AttackType.Action, attack);
    }

    public void ChangeFaction(Faction newFaction) => faction = newFaction;

    /// <summary>Known ones keep their cooldown and bonuses.</summary>
    public void RegisterAttack(AttackType attackType, AttackData? data)
    {
        if (data is null || Find(TableOf(attackType), data) is not null)
            return;
        var instance = new AttackInstance(data, Clock.Time);
        if (attackType == AttackType.Time && !data.skipInitialCooldown)
            instance.LastAttackTime = Clock.Time + TimeBasedInitialStartDelaySeconds;
        TableOf(attackType).Add(instance);
    }

    public void UnRegisterAttack(AttackType attackType, AttackData? data)
    {
        List<AttackInstance> table = TableOf(attackType);
        if (Find(table, data) is { } instance)
            table.Remove(instance);
    }

    /// <summary>When an attack is registered in several ways, the one that comes by itself counts first.</summary>
    public AttackInstance? GetAttackInstance(AttackData? data) =>
        Find(_timeBased, data) ?? Find(_eventBased, data) ?? Find(_actionBased, data);

    public void RegisterAttackModifier(AttackData data, AttackModifier modifier)
    {
        Find(_timeBased, data)?.AddModifier(modifier);
        Find(_eventBased, data)?.AddModifier(modifier);
        Find(_actionBased, data)?.AddModifier(modifier);
    }

    public void UnregisterModifiersBySource(AttackData data, object source)
    {
        Find(_timeBased, data)?.RemoveModifierBySource(source);
        Find(_eventBased, data)?.RemoveModifierBySource(source);
        Find(_actionBased, data)?.RemoveModifierBySource(source);
    }

    /// <summary>Attacks that nobody registered have no bonuses, and each of their uses is the first.</summary>
    internal AttackInstance InstanceFor(AttackData data) =>
        GetAttackInstance(data) ?? new AttackInstance(data, Clock.Time);

    List<AttackInstance> TableOf(AttackType type) =>
        type switch
        {
            AttackType.Time => _timeBased,
            AttackType.Event => _eventBased,
            _ => _actionBased,
        };

    static AttackInstance? Find(List<AttackInstance> table, AttackData? data)
    {
        foreach (AttackInstance instance in table)
            if (instance.Data == data)
                return instance;
        return null;
    }
}
