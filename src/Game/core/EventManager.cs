using System.Numerics;
using Engine;

/// <param name="sourceInstance">What brought the condition.</param>
public delegate void StatusEffectAppliedEventHandler(
    Character target,
    Character? caster,
    ConditionData data,
    int grade,
    object? sourceInstance
);

public delegate void StatusEffectDotDamageEventHandler(
    Character target,
    Character caster,
    DamageInfo damageInfo,
    ConditionData data,
    int grade
);

/// <summary>
/// The events of a run. Listeners are called at once, in the order in which they subscribed; one that comes or goes
/// during a call counts from the next call on. When a listener throws, those after it aren't called, and whoever raised
/// the event gets the exception. Events about rooms, and about heroes who come or go, are raised by
/// <see cref="TellEach"/>, which calls every listener all the same.
/// </summary>
public class EventManager : Singleton<EventManager>
{
    public Action<Room>? OnRoomExit;
    public Action<Room>? OnRoomEnter;
    public Action<Room>? OnRoomStart;
    public Action<GameManager.RoomPhase>? OnRoomPhaseChanged;

    /// <summary>The hero has won the fight there: the last foe that counts has fallen.</summary>
    public Action<RoomController>? OnRoomCleared;
    public Action<Player>? OnPlayerSpawned;
    public Action<Player>? OnPlayerDespawned;
    public Action<Player>? OnPlayerRevived;

    /// <summary>A hit has taken some of the hero's health or shield.</summary>
    public Action<DamageInfo>? OnPlayerHit;

    /// <summary>The whole board.</summary>
    public Action<BlessInstance?[,]>? OnBoardUpdated;
    public Action? OnStatsRecalculated;
    public Action<Picture>? OnBlessingEffectActivated;

    /// <summary>How many enemies are alive in the room.</summary>
    public Action<int>? OnEnemyCountChanged;
    public Action<Enemy>? OnEnemyPreDeath;
    public Action<Enemy>? OnEnemyDied;
    public StatusEffectAppliedEventHandler? OnStatusEffectApplied;
    public StatusEffectAppliedEventHandler? OnStatusEffectRemoved;
    public StatusEffectDotDamageEventHandler? OnStatusEffectDotDamage;

    /// <summary>Who cleansed it, and which slot.</summary>
    public Action<Player, int>? OnCursedSlotCleansed;
    public Action<ConsumableEffectType>? OnConsumableItemAcquired;
    public Action<Player>? OnMercifulFruitAcquired;
    public Action? OnWallBroken;
    public Action? OnSecretRoomEntered;

    /// <summary>How many pickaxes broke.</summary>
    public Action<int>? OnWallPickaxeConsumed;

    // Nobody here listens to these; others may.
    public Action? OnMapGenerated;
    public Action<Room>? OnCombatEngaged;

    /// <summary>The owner, the attack, where it starts and where it goes.</summary>
    public Action<Character, AttackInstance, Vector3, Vector3>? OnProjectileFired;
    public Action? OnTutorialClearedReported;

    /// <summary>The number of the chapter.</summary>
    public Action<int>? OnFirstChapterClearedReported;

    /// <summary>
    /// True while the hero comes back into the room in which a saved run goes on. Effects that have begun in that room
    /// don't begin again.
    /// </summary>
    public bool IsRoomResumed { get; private set; }

    /// <summary>
    /// Calls every listener, even when one of them throws. Otherwise a room might be left half built, or a hero might
    /// stand outside of any room.
    /// </summary>
    public static void TellEach<T>(Action<T>? listeners, T news)
    {
        foreach (Action<T> listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(news);
            }
            catch (Exception problem)
            {
                Log.Error(
                    $"[event] {listener.Method.DeclaringType?.Name}.{listener.Method.Name} failed with {news}",
                    problem
                );
            }
    }

    /// <param name="enter">Brings the hero into it.</param>
    public void ResumeRoom(Action enter)
    {
        IsRoomResumed = true;
        try
        {
            enter();
        }
        finally
        {
            IsRoomResumed = false;
        }
    }

    public void ProjectileFired(Character owner, AttackInstance attackInstance, Vector3 position, Vector3 direction) =>
        OnProjectileFired?.Invoke(owner, attackInstance, position, direction);

    public void BroadcastBlessingEffect(Picture icon) => OnBlessingEffectActivated?.Invoke(icon);

    public void BroadcastCursedSlotCleansed(Player cleansingPlayer, int slotIndex) =>
        OnCursedSlotCleansed?.Invoke(cleansingPlayer, slotIndex);

    public void BroadcastPlayerRevived(Player player) => OnPlayerRevived?.Invoke(player);

    public void BroadcastWallBroken() => OnWallBroken?.Invoke();

    public void BroadcastSecretRoomEntered() => OnSecretRoomEntered?.Invoke();

    public void BroadcastWallPickaxeConsumed(int consumedAmount)
    {
        if (consumedAmount >= 1)
            OnWallPickaxeConsumed?.Invoke(consumedAmount);
    }

    public void BroadcastStatusEffectApplied(
        Character target,
        Character? caster,
        ConditionData data,
        int grade,
        object? sourceInstance
    ) => OnStatusEffectApplied?.Invoke(target, caster, data, grade, sourceInstance);

    public void BroadcastStatusEffectRemoved(
        Character target,
        Character? caster,
        ConditionData data,
        int grade,
        object? sourceInstance
    ) => OnStatusEffectRemoved?.Invoke(target, caster, data, grade, sourceInstance);

    public void BroadcastStatusEffectDotDamage(
        Character target,
        Character caster,
        DamageInfo damageInfo,
        ConditionData data,
        int grade
    ) => OnStatusEffectDotDamage?.Invoke(target, caster, damageInfo, data, grade);
}
