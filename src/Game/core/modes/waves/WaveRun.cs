using Engine;
using static WaveModeConfig;
using static WaveModeManager;

/// <summary>
/// The waves of one room. A large one begins when the hero treads on the plate; its small ones follow the clock,
/// whoever still lives.
/// </summary>
sealed class WaveRun(WaveModeManager manager)
{
    readonly List<WaveMonsterTotem> _totems = [];
    readonly int[] _order = new int[TotemCount];
    readonly MonsterEntry[] _one = new MonsterEntry[1];

    FloorWaves? _floor;

    /// <summary>Null between two large waves.</summary>
    Running? _running;
    int _wavesBefore,
        _next,
        _minor,
        _spawn;
    double _majorSeconds,
        _minorSeconds,
        _nextSpawn;
    bool _waitsForClear;

    /// <summary>Null while the hero is elsewhere.</summary>
    public RoomController? Room { get; private set; }

    /// <summary>Call it in each step. A room that the hero wasn't in begins with its first wave.</summary>
    public void Enter(RoomController? room)
    {
        if (room == Room)
            return;
        bool hasLeft = Room is not null;
        if (hasLeft)
            PopupCanvasManager.InstanceOrNone?.SetEventModeDescription("");
        CallOff();
        manager.ForgetFoes();
        Room = room;
        _floor = null;
        _next = 0;
        if (room is not null && manager.GetSelectedStage()?.config is { } waves)
        {
            _floor = waves.GetFloor(room.roomData.floor);
            _wavesBefore = room.roomData.floor == 0 ? 0 : waves.firstFloor.majorWaves.Length;
        }
        if (room is not null && _floor is { majorWaves.Length: > 0 })
        {
            manager.OfferBlessings(room);
            return;
        }
        if (hasLeft)
            manager.SetState(WaveState.Waiting);
        if (room is not null)
            Log.Warning($"[WaveMode] floor {room.roomData.floor + 1} has no waves");
    }

    /// <summary>The hero stands on the plate.</summary>
    public void Begin()
    {
        if (
            Room is not { IsAlive: true } room
            || !manager.IsBlessingChoiceAvailable(room)
            || _floor is not { } floor
            || _next >= floor.majorWaves.Length
        )
            return;
        MajorWave major = floor.majorWaves[_next];
        _totems.Clear();
        room.Object.GetAllInChildren(_totems);
        if (_totems.Count != TotemCount)
        {
            Log.Warning($"[WaveMode] the room has {_totems.Count} totems in place of {TotemCount}");
            return;
        }
        // From the upper left, whatever order they were built in.
        _totems.Sort(
            static (one, other) =>
                (-one.Object.Position.Y, one.Object.Position.X).CompareTo(
                    (-other.Object.Position.Y, other.Object.Position.X)
                )
        );
        _running = new(
            room,
            floor,
            major,
            RoomRngKeyUtility.CreateDeterministicRoomRandom(room.roomData, "wave_spawn_totems", _next)
        );
        _majorSeconds = 0;
        _waitsForClear = false;
        BeginMinor(major, 0);
    }

    /// <summary>No more foes come. The wave begins anew when the hero treads on the plate again.</summary>
    public void CallOff()
    {
        _running = null;
        _waitsForClear = false;
        foreach (WaveMonsterTotem totem in _totems)
            if (totem.IsAlive)
                totem.CancelPendingSummons();
        _totems.Clear();
    }

    public void Advance(double seconds)
    {
        if (seconds <= 0 || _running is not { } running)
            return;
        MajorWave major = running.Major;
        _majorSeconds += seconds;
        double left = seconds;
        while (left > 0 && !_waitsForClear)
        {
            MinorWave minor = major.minorWaves[_minor];
            double part = Math.Min(left, minor.durationSeconds - _minorSeconds);
            _minorSeconds += part;
            left -= part;
            SpawnWhoIsDue(running, minor);
            if (_minorSeconds < minor.durationSeconds)
                return;
            if (_minor + 1 < major.minorWaves.Length)
                BeginMinor(major, _minor + 1);
            else
                _waitsForClear = true;
        }
        if (_waitsForClear)
            TryEnd(running);
    }

    void BeginMinor(MajorWave major, int index)
    {
        _minor = index;
        _minorSeconds = 0;
        _spawn = 0;
        _nextSpawn = major.minorWaves[index].spawnWaves is [var first, ..] ? first.delayBeforeSeconds : 0;
        manager.BeginMinorWave(_wavesBefore + _next + 1, index + 1);
    }

    void SpawnWhoIsDue(Running running, MinorWave minor)
    {
        SpawnWave[] all = minor.spawnWaves;
        while (_spawn < all.Length && _minorSeconds >= _nextSpawn && _nextSpawn < minor.durationSeconds)
        {
            Spawn(running, all[_spawn++].monsters);
            _nextSpawn += _spawn < all.Length ? all[_spawn].delayBeforeSeconds : 0;
        }
    }

    void TryEnd(Running running)
    {
        if (_majorSeconds < running.Major.minimumDurationSeconds || running.Room.HasLivingEnemies)
            return;
        foreach (WaveMonsterTotem totem in _totems)
            if (totem.HasPendingMonsterSpawn)
                return;
        _next++;
        if (_next < running.Floor.majorWaves.Length)
            manager.OfferBlessings(running.Room);
        else
        {
            manager.SetState(WaveState.BossPortalReady);
            running.Room.TryCompleteWaveBattle();
        }
    }

    /// <summary>One foe for each totem, both drawn. The order of the draws is part of the run.</summary>
    void Spawn(Running running, MonsterEntry[] known)
    {
        IChance chance = running.Chance;
        for (int i = 0; i < TotemCount; i++)
            _order[i] = i;
        for (int i = TotemCount - 1; i > 0; i--)
        {
            int other = chance.Next(0, i + 1);
            (_order[i], _order[other]) = (_order[other], _order[i]);
        }
        MonsterEntry[] coming = known;
        if (known.Length > TotemCount)
        {
            coming = [.. known];
            for (int i = 0; i < TotemCount; i++)
            {
                int other = chance.Next(i, coming.Length);
                (coming[i], coming[other]) = (coming[other], coming[i]);
            }
        }
        for (int i = 0; i < Math.Min(TotemCount, coming.Length); i++)
        {
            _one[0] = coming[i];
            _totems[_order[i]].SpawnMonsters(_one, running.Room);
        }
    }

    /// <summary>A large wave that has begun.</summary>
    sealed record Running(RoomController Room, FloorWaves Floor, MajorWave Major, IChance Chance);
}
