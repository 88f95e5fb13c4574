using Engine;

/// <summary>
/// Applies what up to two other heroes give to the one who fights. He earns their slots by breakthroughs. Some supports
/// change a stat for good, others act for as long as he is there.
/// </summary>
public sealed class SupportPassiveManager : Singleton<SupportPassiveManager>
{
    public const int FirstSlotUnlockBreakthroughLevel = 2,
        SecondSlotUnlockBreakthroughLevel = 4;

    /// <summary>The sources under which stats were changed, so that the changes can be taken back.</summary>
    readonly List<string> _attributeSources = [];
    readonly List<ISupportPassiveRuntimeEffect> _runtimeEffects = [];
    Player? _runtimeEffectOwner;

    public static int GetSlotUnlockBreakthroughLevel(int slotIndex) =>
        slotIndex == 0 ? FirstSlotUnlockBreakthroughLevel : SecondSlotUnlockBreakthroughLevel;

    /// <summary>Call it when the supports have changed, or when a hero has had a breakthrough.</summary>
    public void RefreshActivePlayer()
    {
        if (GameManager.Instance.ActivePlayer is { } hero)
            HandlePlayerSpawned(hero);
        else
            ClearRuntimeEffects();
    }

    /// <summary>Applied twice they still count once.</summary>
    public void ApplyPermanentUpgradesTo(AttributeSystem stats, Player hero)
    {
        foreach (string source in _attributeSources)
            stats.RemoveAllModifiersFromSource(source, emitDirty: false);
        _attributeSources.Clear();
        foreach ((int slot, SupportPassive passive, float value) in SupportsOf(hero))
        {
            if (passive is not StatSupportPassive ofStat)
                continue;
            string source = $"SupportPassive:{hero.playerType}:{slot}:{passive.hero}";
            ofStat.Apply(stats, value, source);
            _attributeSources.Add(source);
        }
        // The stats begin anew, and have forgotten what the supports that act have added.
        if (hero == _runtimeEffectOwner)
            RefreshRuntimeEffects(hero);
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += HandlePlayerSpawned;
        events.OnPlayerDespawned += HandlePlayerDespawned;
    }

    protected override void Destroyed()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= HandlePlayerSpawned;
        events.OnPlayerDespawned -= HandlePlayerDespawned;
        ClearRuntimeEffects();
        base.Destroyed();
    }

    /// <summary>A hero who goes with its scene isn't announced as despawned.</summary>
    protected override void SceneLeft() => ClearRuntimeEffects();

    void HandlePlayerSpawned(Player hero)
    {
        _runtimeEffectOwner = hero;
        ApplyPermanentUpgradesTo(hero.AttributeSystem, hero);
        hero.AttributeSystem.SetDirty();
    }

    void HandlePlayerDespawned(Player hero)
    {
        if (hero == _runtimeEffectOwner)
            ClearRuntimeEffects();
    }

    void RefreshRuntimeEffects(Player hero)
    {
        EndRuntimeEffects();
        foreach ((_, SupportPassive passive, float value) in SupportsOf(hero))
            if (passive is ActingSupportPassive acting)
                _runtimeEffects.Add(acting.Begin(hero, value));
    }

    void ClearRuntimeEffects()
    {
        EndRuntimeEffects();
        _runtimeEffectOwner = null;
    }

    void EndRuntimeEffects()
    {
        foreach (ISupportPassiveRuntimeEffect effect in _runtimeEffects)
            effect.CleanUp();
        _runtimeEffects.Clear();
    }

    /// <summary>The supporters whose slot the hero has earned, and who have something to give.</summary>
    static IEnumerable<(int Slot, SupportPassive Passive, float Value)> SupportsOf(Player hero)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int ownLevel = save.GetCharacterProgress(hero.playerType).breakthroughLevel;
        for (int slot = 0; slot < HeroSupports.Slots; slot++)
        {
            if (ownLevel < GetSlotUnlockBreakthroughLevel(slot))
                continue;
            if (save.Supports.Of(hero.playerType, slot) is not { } support)
                continue;
            if (Game.Of<Content>().All<SupportPassive>().FirstOrDefault(one => one.hero == support) is not { } passive)
                continue;
            int level = save.GetCharacterProgress(support).breakthroughLevel;
            yield return (slot, passive, passive.valuesByLevel[Math.Clamp(level, 0, passive.valuesByLevel.Length - 1)]);
        }
    }
}
