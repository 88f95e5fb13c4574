using System.Numerics;
using Engine;

/// <param name="sourceInstance">What brought the condition.</param>
public delegate void StatusEffectAppliedEventHandler(
    Character? target,
    Character? caster,
    ConditionData data,
    int grade,
    object? sourceInstance
);

public delegate void StatusEffectDotDamageEventHandler(
    Character? target,
    Character? caster,
    DamageInfo damageInfo,
    ConditionData data,
    int grade
);

/// <summary>
/// What happens in a run, told to all listeners at once, in the order in which they began to listen. Whoever begins or
/// stops to listen meanwhile counts from the next time on. A handler that fails keeps those after it from hearing, and
/// its exception reaches the teller. News of rooms and of heroes who come or go reach everybody all the same, by
/// <see cref="TellEach"/>.
/// </summary>
public class EventManager : Singleton<EventManager>
{
    public Action<Room>? OnRoomExit;
    public Action<Room>? OnRoomEnter;
    public Action<Room>? OnRoomStart;
    public Action<GameManager.RoomPhase>? OnRoomPhaseChanged;
    public Action<Player>? OnPlayerSpawned;
    public Action<Player>? OnPlayerDespawned;
    public Action<Player>? OnPlayerRevived;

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
    public Action<Player?, int>? OnCursedSlotCleansed;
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
    public Action<Character?, AttackInstance, Vector3, Vector3>? OnProjectileFired;
    public Action? OnTutorialClearedReported;

    /// <summary>The number of the chapter.</summary>
    public Action<int>? OnFirstChapterClearedReported;

    /// <summary>
    /// The hero comes back into the room in which a saved run goes on. Whatever was counted there still counts.
    /// </summary>
    public bool IsRoomResumed { get; private set; }

    /// <summary>
    /// A listener that fails keeps no other from hearing, or half a room would stand, or a hero beside any room.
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

    public void ProjectileFired(Character? owner, AttackInstance attackInstance, Vector3 position, Vector3 direction) =>
        OnProjectileFired?.Invoke(owner, attackInstance, position, direction);

    public void BroadcastBlessingEffect(Picture icon) => OnBlessingEffectActivated?.Invoke(icon);

    public void BroadcastCursedSlotCleansed(Player? cleansingPlayer, int slotIndex) =>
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
        Character? target,
        Character? caster,
        ConditionData data,
        int grade,
        object? sourceInstance
    ) => OnStatusEffectApplied?.Invoke(target, caster, data, grade, sourceInstance);

    public void BroadcastStatusEffectRemoved(
        Character? target,
        Character? caster,
        ConditionData data,
        int grade,
        object? sourceInstance
    ) => OnStatusEffectRemoved?.Invoke(target, caster, data, grade, sourceInstance);

    public void BroadcastStatusEffectDotDamage(
        Character? target,
        Character? caster,
        DamageInfo damageInfo,
        ConditionData data,
        int grade
    ) => OnStatusEffectDotDamage?.Invoke(target, caster, damageInfo, data, grade);
}
