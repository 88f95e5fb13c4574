using Engine;
using OutGame.Backend;

/// <summary>
/// The floor that is being dug: its rocks, and what they have held. The save keeps it, so that a player who comes back
/// finds it as he left it.
/// </summary>
sealed class MineFinds
{
    /// <summary>Whether the stone was just found, and the button for the way down has to wait for its show.</summary>
    bool _delaysWayDown;

    /// <summary>The floor whose stone was found, as the server says; perhaps on another device.</summary>
    int? _foundOn;

    public event Action? StoneChanged,
        Changed;
    public event Action<HiddenMineFloorLootType>? Added;

    /// <summary>Without rocks while no floor is being dug.</summary>
    public HiddenMineRockFloorSave Now { get; private set; } = new();

    public bool IsStoneFound => Now.stoneObtained;

    /// <summary>
    /// The player has found the stone of this floor, but went down from it on another device. Where he is now, another
    /// one waits.
    /// </summary>
    public bool IsDoneElsewhere => WasDoneElsewhere(Now);

    static LocalData Own => SaveLoadDataManager.Instance.Local;

    public void Begin(IReadOnlyList<HiddenMineRockCellSave> cells)
    {
        // A text in the save means that this floor had rocks before, even if it can't be read. So these rocks need new
        // keys: the server may have counted what lay in the old ones.
        Begin(
            new() { floorProgress = HiddenMineLocalState.FloorProgress, cells = [.. cells] },
            isKnown: Own.hiddenMineRockSaveJson.Length > 0
        );
        OpenWayDown();
    }

    /// <summary>
    /// The key by which the server knows a rock again. It names the floor on which the rock lies: bombs may still burst
    /// there while the player is on his way down.
    /// </summary>
    public string KeyOf(string what, Vector2Int rock) =>
        $"hm:{what}:{Own.hiddenMineLayouts.KeyOf(Now.floorProgress, rock.x, rock.y)}";

    /// <inheritdoc cref="HiddenMineLocalState.GoOnWithFloor"/>
    public HiddenMineRockFloorSave? GoOn(Predicate<HiddenMineRockFloorSave> tryMend)
    {
        if (
            Read()
                is not {
                    cells.Length: > 0,
                    grindstoneGained: >= 0,
                    stoneShardGained: >= 0,
                    stoneGained: >= 0,
                    stoneItemId: >= 0
                } kept
            || WasDoneElsewhere(kept)
            || !tryMend(kept)
        )
            return null;
        if (kept.floorProgress == HiddenMineLocalState.FloorProgress)
            Replace(kept);
        else
            Correct(kept);
        OpenWayDown();
        return kept;
    }

    public void Break(Vector2Int place)
    {
        if (Array.Find(Now.cells, cell => cell.x == place.x && cell.y == place.y) is not { broken: false } rock)
            return;
        rock.broken = true;
        Keep();
    }

    public void FindStone()
    {
        if (IsStoneFound)
            return;
        // It is the stone of the floor on which the server counts it.
        if (Now.floorProgress != HiddenMineLocalState.FloorProgress)
            Correct(Now);
        (Now.stoneObtained, _delaysWayDown) = (true, true);
        Keep();
        StoneChanged.Tell("mine");
    }

    /// <param name="floor">Null while the stone of his floor still waits.</param>
    public void HearOfStone(int? floor)
    {
        _foundOn = floor;
        OpenWayDown();
    }

    /// <summary>True once after the stone was found: the way down is seen a little later.</summary>
    public bool TakeDelayOfWayDown()
    {
        (bool isDelayed, _delaysWayDown) = (_delaysWayDown, false);
        return isDelayed;
    }

    public void Add(HiddenMineFloorLootType type, int item, int amount)
    {
        switch (type)
        {
            case HiddenMineFloorLootType.Grindstone:
                Now.grindstoneGained = MineRules.Sum(Now.grindstoneGained, amount);
                break;
            case HiddenMineFloorLootType.StoneShard:
                Now.stoneShardGained = MineRules.Sum(Now.stoneShardGained, amount);
                break;
            default:
                (Now.stoneGained, Now.stoneItemId) = (MineRules.Sum(Now.stoneGained, amount), item);
                break;
        }
        Keep();
        Changed.Tell("mine");
        Added.Tell(type, "mine");
    }

    public void End()
    {
        Own.hiddenMineRockSaveJson = "";
        Replace(new() { floorProgress = Now.floorProgress });
    }

    /// <summary>
    /// If the player has found the stone on another device, the server would refuse the one in these rocks. He needs
    /// none to go on.
    /// </summary>
    void OpenWayDown()
    {
        if (IsStoneFound || Now.cells.Length == 0 || _foundOn != HiddenMineLocalState.FloorProgress)
            return;
        Now.stoneObtained = true;
        Keep();
        Refusals.TellTakenElsewhere();
        StoneChanged.Tell("mine");
    }

    /// <summary>
    /// The server has corrected the number of the floor. The rocks stay where they lie, but their keys name the floor:
    /// under a number that was never reached before, the server can't have counted any of them.
    /// </summary>
    void Correct(HiddenMineRockFloorSave floor)
    {
        floor.floorProgress = HiddenMineLocalState.FloorProgress;
        Begin(floor, isKnown: false);
    }

    /// <summary>Gives the rocks keys by which the server has seen none of them before, and saves the floor.</summary>
    /// <inheritdoc cref="MineLayouts.Begin"/>
    void Begin(HiddenMineRockFloorSave floor, bool isKnown)
    {
        // He may have dug on this floor on another device, too.
        Own.hiddenMineLayouts.Begin(floor.floorProgress, isKnown || BackendEndpoints.IsElsewhere);
        Replace(floor);
        Keep();
    }

    void Replace(HiddenMineRockFloorSave floor)
    {
        bool wasFound = IsStoneFound;
        (Now, _delaysWayDown) = (floor, false);
        if (wasFound != IsStoneFound)
            StoneChanged.Tell("mine");
        Changed.Tell("mine");
    }

    bool WasDoneElsewhere(HiddenMineRockFloorSave floor) =>
        floor.stoneObtained
        && floor.floorProgress < HiddenMineLocalState.FloorProgress
        && _foundOn != HiddenMineLocalState.FloorProgress;

    static HiddenMineRockFloorSave? Read()
    {
        string text = Own.hiddenMineRockSaveJson;
        if (string.IsNullOrWhiteSpace(text))
            return null;
        try
        {
            return Game.Own<WireJson>().Read<HiddenMineRockFloorSave>(text);
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[HiddenMine] rock save parse failed: {problem.GetType().Name}: {problem.Message}");
            return null;
        }
    }

    void Keep()
    {
        // Loot that arrives after the floor is done belongs to no floor any more.
        if (Now.cells.Length == 0)
            return;
        Own.hiddenMineRockSaveJson = Game.Own<WireJson>().Write(Now);
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }
}
