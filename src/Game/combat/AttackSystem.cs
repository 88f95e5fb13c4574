using Engine;

/// <summary>
/// All attacks of one character. This file registers them. The others: when they may be used (Timing), what a use
/// generates (Generation), its areas (Areas), its looks (Looks), what it causes besides damage (Effects), a single hit
/// (Hits) and its damage (Damage).
/// </summary>
public partial class AttackSystem : Component, IAttacker
{
    /// <summary>
    /// The templates of an area that hits at once, and of the executor that carries other attacks. Null for dummies,
    /// which never attack.
    /// </summary>
    public Template? attackCollider,
        attackModuler;

    public AttackData[] initTimeBasedAttacks = [];
    public AttackData[] initEventBasedAttacks = [];
    public AttackData[] initActionBasedAttacks = [];
    public Faction faction;

    // Short lists that are searched from the start. They keep the order in which attacks were registered.
    readonly List<AttackInstance> _timeBased = [],
        _eventBased = [],
        _actionBased = [];

    Func<float> _getAttackDamage = static () => 0,
        _getCriticalRate = static () => 0,
        _getCriticalDamage = static () => 1;

    /// <summary>The character on the same object. Traps have none.</summary>
    public Character? Owner { get; private set; }
    public Faction Faction => faction;

    /// <summary>The action attack that was granted last.</summary>
    public AttackData? currentActionAttack { get; set; }

    /// <summary>
    /// The lightning sword's blessing notes here whom it has hit, for the executor that it sends out next.
    /// </summary>
    public SceneObject? PendingLightningSwordPrimaryTarget { get; set; }

    /// <summary>
    /// Noted in the same way: how many enemies the lightning strikes; -1 for as many as the attack says.
    /// </summary>
    public int PendingLightningSwordMaxChain { get; set; } = -1;

    /// <summary>Starts afresh with the attacks that the template names.</summary>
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

    /// <summary>An attack that is registered already keeps its cooldown and bonuses.</summary>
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

    /// <summary>An attack may be registered as several types. The time-based one is found first.</summary>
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

    /// <summary>
    /// An attack that isn't registered gets a new instance each time, so it has neither bonuses nor a memory of whom it
    /// hit.
    /// </summary>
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
