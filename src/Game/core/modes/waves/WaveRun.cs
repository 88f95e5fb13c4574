using Engine;
using static WaveModeConfig;

/// <summary>
/// One large wave, from the hero's step on the plate until it is beaten. Its small waves follow each other by the
/// clock, even if foes of the last one still live, and send their foes out of the room's totems. It knows nothing of
/// the waves before and after it: that is up to <see cref="WaveModeManager"/>.
/// </summary>
sealed class WaveRun
{
    readonly MajorWave _major;
    readonly List<WaveMonsterTotem> _totems;
    readonly IChance _chance;

    /// <summary>Since the large wave began.</summary>
    double _seconds;

    // The small wave that runs. Its times count from its own start.
    int _minor,
        _nextSpawn;
    double _minorSeconds,
        _nextSpawnSeconds;

    /// <summary>The last small wave is over, and only the foes who still live are left to beat.</summary>
    bool _areAllCalled;

    WaveRun(RoomController room, MajorWave major, List<WaveMonsterTotem> totems, IChance chance)
    {
        Room = room;
        _major = major;
        _totems = totems;
        _chance = chance;
        BeginMinor(0);
    }

    public RoomController Room { get; }

    /// <summary>The number of the small wave that runs, from 1.</summary>
    public int MinorNumber => _minor + 1;

    public bool IsBeaten =>
        _areAllCalled
        && _seconds >= _major.minimumDurationSeconds
        && !Room.HasLivingEnemies
        && !_totems.Exists(static totem => totem.HasPendingMonsterSpawn);

    /// <summary>Null when the room hasn't the totems that a wave needs.</summary>
    /// <param name="index">The place of the wave on its floor. The same run draws the same foes for it again.</param>
    public static WaveRun? Begin(RoomController room, MajorWave major, int index)
    {
        var totems = new List<WaveMonsterTotem>();
        room.Object.GetAllInChildren(totems);
        if (totems.Count != TotemCount)
        {
            Log.Warning($"[WaveMode] the room has {totems.Count} totems in place of {TotemCount}");
            return null;
        }
        // From the upper left, whatever order they were built in.
        totems.Sort(
            static (one, other) =>
                (-one.Object.Position.Y, one.Object.Position.X).CompareTo(
                    (-other.Object.Position.Y, other.Object.Position.X)
                )
        );
        IChance chance = RoomRngKeyUtility.CreateDeterministicRoomRandom(room.roomData, "wave_spawn_totems", index);
        return new(room, major, totems, chance);
    }

    public void Advance(double seconds)
    {
        _seconds += seconds;
        double left = seconds;
        while (left > 0 && !_areAllCalled)
        {
            MinorWave minor = _major.minorWaves[_minor];
            double part = Math.Min(left, minor.durationSeconds - _minorSeconds);
            _minorSeconds += part;
            left -= part;
            SpawnWhoIsDue(minor);
            if (_minorSeconds < minor.durationSeconds)
                return;
            if (_minor + 1 < _major.minorWaves.Length)
                BeginMinor(_minor + 1);
            else
                _areAllCalled = true;
        }
    }

    /// <summary>Foes who were called but aren't there yet don't come any more.</summary>
    public void CallOff()
    {
        foreach (WaveMonsterTotem totem in _totems)
            if (totem.IsAlive)
                totem.CancelPendingSummons();
    }

    void BeginMinor(int index)
    {
        _minor = index;
        _minorSeconds = 0;
        _nextSpawn = 0;
        _nextSpawnSeconds = _major.minorWaves[index].spawnWaves is [var first, ..] ? first.delayBeforeSeconds : 0;
    }

    void SpawnWhoIsDue(MinorWave minor)
    {
        SpawnWave[] all = minor.spawnWaves;
        while (
            _nextSpawn < all.Length && _minorSeconds >= _nextSpawnSeconds && _nextSpawnSeconds < minor.durationSeconds
        )
        {
            Spawn(all[_nextSpawn++].monsters);
            _nextSpawnSeconds += _nextSpawn < all.Length ? all[_nextSpawn].delayBeforeSeconds : 0;
        }
    }

    /// <summary>
    /// Sends one foe out of each totem. First it is drawn which totem comes first, then, if there are more foes than
    /// totems, which foes come. A run that is continued draws the same again, so this order must stay.
    /// </summary>
    void Spawn(MonsterEntry[] monsters)
    {
        int[] order = [.. Enumerable.Range(0, TotemCount)];
        for (int i = TotemCount - 1; i > 0; i--)
        {
            int other = _chance.Next(0, i + 1);
            (order[i], order[other]) = (order[other], order[i]);
        }
        MonsterEntry[] coming = monsters;
        if (monsters.Length > TotemCount)
        {
            coming = [.. monsters];
            for (int i = 0; i < TotemCount; i++)
            {
                int other = _chance.Next(i, coming.Length);
                (coming[i], coming[other]) = (coming[other], coming[i]);
            }
        }
        for (int i = 0; i < Math.Min(TotemCount, coming.Length); i++)
            _totems[order[i]].SpawnMonsters([coming[i]], Room);
    }
}
