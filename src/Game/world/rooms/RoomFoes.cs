using System.Collections;
using Engine;

/// <summary>Who belongs to the room, and how many of them must fall before it is clear.</summary>
sealed class RoomFoes(RoomController room, RoomThings things)
{
    /// <summary>
    /// How long the room waits for foes that were announced. In game time, so that a pause doesn't use it up.
    /// </summary>
    const float ForgivenAfterSeconds = 1;

    readonly List<Enemy> _spawned = [];

    // A body can fall and come back from the pool as somebody else while the room is fought for.
    readonly List<Ref<Enemy>> _counted = [];
    readonly Dictionary<Enemy, Action> _deathHandlers = [];
    readonly List<ISummonsEnemies> _summoners = [];
    readonly List<RoomController.EnemySpawnReservation> _reservations = [];
    Routine? _forgiving;
    double _lastReservation;

    /// <summary>All enemies who came, also the dead ones.</summary>
    public IReadOnlyList<Enemy> Spawned => _spawned;
    public int Alive { get; private set; }
    public bool IsAwaiting => _reservations.Count > 0;

    Clock Clock => room.Clock;

    public void Add(Enemy enemy)
    {
        if (_deathHandlers.ContainsKey(enemy))
            return;
        _spawned.Remove(enemy);
        _spawned.Add(enemy);
        if (!enemy.CountTowardsClear || enemy.IsDie)
            return;
        Alive++;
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

    /// <summary>A reservation of an earlier visit counts no more.</summary>
    public void Complete(RoomController.EnemySpawnReservation? reservation)
    {
        if (reservation is not { IsResolved: false } || reservation.Owner != room)
            return;
        reservation.MarkResolved();
        if (_reservations.Remove(reservation))
            room.TryMarkCleared();
    }

    /// <summary>
    /// Counts again, whatever was counted before. When nobody else is left, those who were announced and never came are
    /// forgotten.
    /// </summary>
    public void Recount()
    {
        _counted.RemoveAll(life => life.Now is not { IsDie: false, CountTowardsClear: true });
        Alive = _counted.Count;
        if (Alive > 0 || _reservations.Count == 0)
            return;
        bool isForgiven =
            _reservations.TrueForAll(reservation => reservation.AllowForceClear)
            || Clock.IsOver(_lastReservation + ForgivenAfterSeconds);
        if (isForgiven && !IsSomebodySummoned())
            _reservations.Clear();
    }

    /// <summary>The living and the fallen go back to the pool. Those who are still falling are handed over.</summary>
    public List<Ref<Enemy>> Leave()
    {
        var falling = new List<Ref<Enemy>>();
        foreach (Enemy enemy in _spawned.ToArray())
        {
            Forget(enemy);
            if (enemy is not { IsAlive: true, Object.IsActive: true })
                continue;
            if (enemy is { IsDie: true, IsDeathSequenceFinished: false })
                falling.Add(enemy);
            else
                PutAway(enemy);
        }
        Clear();
        return falling;
    }

    /// <summary>Forgets all enemies, but leaves their bodies where they are.</summary>
    public void Clear()
    {
        _forgiving?.Stop();
        _spawned.Clear();
        _counted.Clear();
        _deathHandlers.Clear();
        _reservations.Clear();
        Alive = 0;
    }

    public static void PutAway(Enemy enemy)
    {
        enemy.ThisGrid?.ReleaseReservation(enemy);
        enemy.PrevGrid?.ReleaseReservation(enemy);
        enemy.GridClear();
        Pool.Return(enemy.Object);
    }

    void Fell(Enemy enemy)
    {
        // The enemy may have risen again.
        if (!enemy.IsDie || !_deathHandlers.ContainsKey(enemy))
            return;
        Alive = Math.Max(0, Alive - 1);
        Forget(enemy);
        room.TryMarkCleared();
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
    /// Looks again and again: whoever announced foes may die before they come, and after the last death nobody else
    /// looks.
    /// </summary>
    IEnumerator Co_Forgive()
    {
        while (_reservations.Count > 0 && !room.IsCleared)
        {
            yield return Wait.Seconds((float)Math.Max(0.01, _lastReservation + ForgivenAfterSeconds - Clock.Time));
            room.TryMarkCleared();
        }
    }
}
