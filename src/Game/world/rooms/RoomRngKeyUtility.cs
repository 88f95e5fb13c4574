using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>
/// The texts that name a room and what lies in it. Saves keep some of them, and random numbers are drawn by them, so
/// that a continued run finds what it had left. Their exact form never changes.
/// </summary>
public static class RoomRngKeyUtility
{
    /// <summary>The run in play; without one, where the player is.</summary>
    public static string GetRunScopeId()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ActiveRunData run = save.ActiveRun;
        if (run.runId.Length > 0)
            return run.runSeed >= 1 ? Text($"{run.runId}|seed{run.runSeed}") : run.runId;
        StageType stage = save.Progress.currentStage;
        int floor = save.Progress.currentFloorInStage;
        return Text($"local|stage{stage}|floor{floor}|visit{save.Progress.secretRoomVisitId}");
    }

    public static string BuildRoomScope(Room? room)
    {
        if (room is null)
            return "room_unknown";
        string place =
            room.floor < 0
                ? Text($"visit{room.SecretVisitId}")
                : Text($"floor{StageManager.GetStableRoomSaveKey(room)}");
        string world = room.GridContext == GridContextType.SideSandbox ? "sandbox" : "main";
        string prefab = string.IsNullOrEmpty(room.PrefabName) ? "prefabUnknown" : room.PrefabName;
        return Text($"{world}|type{(int)room.roomType}|{place}|{prefab}");
    }

    /// <summary>The nearest cell; halfway between two the even one.</summary>
    public static Vector2Int ToGridPos(Vector3 worldPos) =>
        new((int)MathF.Round(worldPos.X), (int)MathF.Round(worldPos.Y));

    /// <summary>Counts from the room's own corner, so that it names the same thing wherever the room lies.</summary>
    public static string BuildGridObjectKey(Room? room, string? sourceType, Vector2Int worldGridPos)
    {
        if (room is null)
            return Text($"{sourceType}|unknown_room|tile_{worldGridPos.x}_{worldGridPos.y}");
        Vector2Int at = worldGridPos - room.gridPosition;
        return Text($"{sourceType}|{BuildRoomScope(room)}|tile_{at.x}_{at.y}");
    }

    public static string BuildAltarObjectKey(Room? room, Vector3 worldPos) =>
        BuildGridObjectKey(room, "altar", ToGridPos(worldPos));

    /// <param name="spawnId">Tells apart what spawns on one cell; 0 for what is alone.</param>
    public static string BuildSpawnObjectKey(Room? room, string? sourceType, Vector3 spawnPos, int spawnId)
    {
        string key = BuildGridObjectKey(room, sourceType, ToGridPos(spawnPos));
        return spawnId == 0 ? key : Text($"{key}|spawn_{spawnId}");
    }

    public static string BuildLootEventKey(Room? room, string? sourceType, string? objectKey) =>
        $"{GetRunScopeId()}|{BuildRoomScope(room)}|{sourceType}|{objectKey}|lootDrop";

    /// <param name="ordinal">0 for what happens once.</param>
    public static string BuildRoomEventKey(Room? room, string? eventCategory, int ordinal = 0)
    {
        string key = $"{GetRunScopeId()}|{BuildRoomScope(room)}|event_{eventCategory}";
        return ordinal == 0 ? key : Text($"{key}|ord_{ordinal}");
    }

    /// <summary>Begins anew with each call: the same key gives the same numbers.</summary>
    public static IChance CreateDeterministicRandom(string? eventKey) => new SeededChance(ComputeStableSeed(eventKey));

    public static IChance CreateDeterministicRoomRandom(Room? room, string? eventCategory, int ordinal = 0) =>
        CreateDeterministicRandom(BuildRoomEventKey(room, eventCategory, ordinal));

    public static IChance CreateDeterministicTileRandom(Room? room, string? sourceType, Vector2Int worldGridPos) =>
        CreateDeterministicRandom($"{GetRunScopeId()}|{BuildGridObjectKey(room, sourceType, worldGridPos)}|pick");

    public static string BuildDeterministicInstanceId(string? eventKey, string? discriminator = null)
    {
        string key = $"{eventKey}|{discriminator ?? "instance"}";
        return Text($"rng-{ComputeStableSeed(key + "|high"):x8}-{ComputeStableSeed(key + "|low"):x8}");
    }

    static int ComputeStableSeed(string? key) => StableHash.Positive(key, "rng");

    static string Text(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
