using System.Collections;
using Engine;

/// <summary>Who belongs to the room, and how many of them must fall before it is clear.</summary>
sealed class RoomFoes(RoomController room, RoomThings things)
{
    /// <summary>
    /// How long the room waits for foes that were announced and don't come. In game time, so that a pause doesn't
    /// count.
    /// </summary>
    const float ForgivenAfterSeconds = 1;

    readonly List<Enemy> _spawned = [];

    // References to lives: an enemy's object can come back from the pool as another enemy during the same fight.
    readonly List<Ref<Enemy>> _counted = [];
    readonly Dictionary<Enemy, Action> _deathHandlers = [];
    readonly List<ISummonsEnemies> _summoners = [];
    readonly List<RoomController.EnemySpawnReservation> _reservations = [];

    /// <summary>
    /// Enemies whose death was still being shown when the hero left. Most return to the pool by themselves after it,
    /// but some leave a corpse.
    /// </summary>
    readonly List<Ref<Enemy>> _falling = [];

    Routine? _forgiving;
    double _lastReservation;

    /// <summary>All enemies who came, also the dead ones.</summary>
    public IReadOnlyList<Enemy> Spawned => _spawned;

    /// <summary>How many enemies must still die before the room is clear.</summary>
    public int Alive => _counted.Count;
    public bool IsAwaiting => _reservations.Count > 0;

    Clock Clock => room.Clock;

    public void Add(Enemy enemy)
    {
        if (_deathHandlers.ContainsKey(enemy))
            return;
        _spawned.Remove(enemy);
        _spawned.Add(enemy);
        if (enemy.IsDie || !enemy.CountTowardsClear && enemy.SpawnSource != SpawnSource.SecretRoom)
            return;
        if (enemy.CountTowardsClear)
            _counted.Add(enemy);
        void Died() => Fell(enemy);
        _deathHandlers[enemy] = Died;
        enemy.HealthSystem.OnDied += Died;
    }

    public RoomController.EnemySpawnReservation? Reserve(int expectedCount, bool allowForceClear, string? sourceTag)
    {
        if (expectedCount < 1)
            return null;
        var reservation = new RoomController.EnemySpawnReservation(room, expectedCount, allowForceClear, sourceTag);
        _reservations.Add(reservation);
        _lastReservation = Clock.Time;
        if (_forgiving is not { HasEnded: false } && room.IsActive)
            _forgiving = room.Run(Co_Forgive());
        return reservation;
    }

    /// <summary>
    /// The announced foes have come, or never will. Does nothing for a reservation of an earlier visit.
    /// </summary>
    public void Complete(RoomController.EnemySpawnReservation? reservation)
    {
        if (reservation is null || !_reservations.Remove(reservation))
            return;
        reservation.MarkResolved();
        room.TryMarkCleared();
    }

    /// <summary>
    /// Counts the living again. When nobody is left, the room also stops waiting for foes that were announced and never
    /// came.
    /// </summary>
    public void Recount()
    {
        DropFallen();
        if (Alive > 0 || _reservations.Count == 0)
            return;
        bool isForgiven =
            _reservations.TrueForAll(reservation => reservation.AllowForceClear)
            || Clock.IsOver(_lastReservation + ForgivenAfterSeconds);
        if (isForgiven && !IsSomebodySummoned())
            _reservations.Clear();
    }

    /// <summary>
    /// Sends the living and the dead back to the pool. Only enemies whose death can still be seen stay for now.
    /// </summary>
    public void Leave()
    {
        // Whoever died on the visit before this one has been seen long enough.
        PutAwayFalling();
        foreach (Enemy enemy in _spawned.ToArray())
        {
            Forget(enemy);
            if (enemy is not { IsAlive: true, Object.IsActive: true })
                continue;
            if (enemy is { IsDie: true, IsDeathSequenceFinished: false })
                _falling.Add(enemy);
            else
                PutAway(enemy);
        }
        Clear();
    }

    /// <summary>Sends back those who stayed when the hero left.</summary>
    public void PutAwayFalling()
    {
        foreach (Ref<Enemy> falling in _falling)
            if (falling.Now is { } enemy)
                PutAway(enemy);
        _falling.Clear();
    }

    /// <summary>
    /// Takes back what the fallen have on its way if nobody is left to fight: the hero has won, and doesn't expect it.
    /// </summary>
    public static void EndBlows()
    {
        if (!CombatTargets.AreBeaten)
            return;
        ModuleExecutor.TakeBackThoseOfFoes();
        Red.Fade();
    }

    /// <summary>Forgets all enemies, but leaves their bodies where they are.</summary>
    public void Clear()
    {
        _spawned.Clear();
        _counted.Clear();
        foreach ((Enemy enemy, Action died) in _deathHandlers)
            enemy.HealthSystem.OnDied -= died;
        _deathHandlers.Clear();
        _reservations.Clear();
    }

    public static void PutAway(Enemy enemy)
    {
        enemy.ThisGrid?.ReleaseReservation(enemy);
        enemy.PrevGrid?.ReleaseReservation(enemy);
        enemy.GridClear();
        Pool.Return(enemy.Object);
    }

    void DropFallen() => _counted.RemoveAll(life => life.Now is not { IsDie: false, CountTowardsClear: true });

    void Fell(Enemy enemy)
    {
        // Others who were told of his death first may have raised him again.
        if (!enemy.IsDie)
            return;
        DropFallen();
        Forget(enemy);
        if (!enemy.CountTowardsClear)
        {
            // A cleared room doesn't tell whether he has fallen, too.
            room.MarkObjectConsumed(enemy.LootObjectKey, persistImmediately: true);
            EndBlows();
            return;
        }
        room.Records.MarkFallen(enemy.LootObjectKey, ComesBack(enemy));
        room.TryMarkCleared();
        // Nobody wants to search a whole room for the last one.
        if (Alive == 1)
            _counted[0].Now?.aiMachine.blackBoard.SetAggroTarget(GameManager.Instance.ActivePlayer);
    }

    /// <summary>
    /// Whether the fallen one is there again if the run is continued. Those whom others have called aren't, so he
    /// stands in for whoever has come out of him and bears his key, and the last one for all.
    /// </summary>
    bool ComesBack(Enemy fallen)
    {
        if (fallen.Object.Get<Offspring>() is { IsSuppressed: false })
            return true;
        string key = fallen.LootObjectKey;
        return _counted.Exists(other => other.Now?.LootObjectKey == key)
            || !_counted.Exists(static other => other.Now is { LootObjectKey.Length: > 0 });
    }

    void Forget(Enemy enemy)
    {
        if (!_deathHandlers.Remove(enemy, out Action? died))
            return;
        enemy.HealthSystem.OnDied -= died;
        EventManager.Instance.OnEnemyCountChanged?.Invoke(Alive);
    }

    bool IsSomebodySummoned()
    {
        if (things.HasSummoner)
            return true;
        room.Object.GetAllInChildren(_summoners);
        bool found = _summoners.Count > 0;
        _summoners.Clear();
        return found;
    }

    /// <summary>
    /// Asks whether the room is clear: first when those who were announced are late, and then in each step. An enemy
    /// that has announced others may die before they come, and after the last death nothing else would ask.
    /// </summary>
    IEnumerator Co_Forgive()
    {
        while (_reservations.Count > 0 && !room.IsCleared)
        {
            yield return Wait.Seconds((float)(_lastReservation + ForgivenAfterSeconds - Clock.Time));
            room.TryMarkCleared();
        }
    }
}
