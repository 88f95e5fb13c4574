using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>
/// Makes keys for rooms and the things in them. Saves contain some of these keys, and others are the seeds of random
/// numbers. Their exact form must never change, or a continued run would find other things than before.
/// </summary>
public static class RoomRngKeyUtility
{
    /// <summary>The key of the current run. Without a run, one is made from where the player is.</summary>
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

    /// <summary>The nearest cell. Exactly between two cells, it is the one with the even number.</summary>
    public static Vector2Int ToGridPos(Vector3 worldPos) =>
        new((int)MathF.Round(worldPos.X), (int)MathF.Round(worldPos.Y));

    /// <summary>
    /// Counts cells from the room's corner, so that a thing has the same key wherever the room lies in the world.
    /// </summary>
    public static string BuildGridObjectKey(Room? room, string? sourceType, Vector2Int worldGridPos)
    {
        if (room is null)
            return Text($"{sourceType}|unknown_room|tile_{worldGridPos.x}_{worldGridPos.y}");
        Vector2Int at = worldGridPos - room.gridPosition;
        return Text($"{sourceType}|{BuildRoomScope(room)}|tile_{at.x}_{at.y}");
    }

    public static string BuildAltarObjectKey(Room? room, Vector3 worldPos) =>
        BuildGridObjectKey(room, "altar", ToGridPos(worldPos));

    /// <param name="spawnId">Distinguishes several things that spawn on one cell. 0 if there is only one.</param>
    public static string BuildSpawnObjectKey(Room? room, string? sourceType, Vector3 spawnPos, int spawnId)
    {
        string key = BuildGridObjectKey(room, sourceType, ToGridPos(spawnPos));
        return spawnId == 0 ? key : Text($"{key}|spawn_{spawnId}");
    }

    public static string BuildLootEventKey(Room? room, string? sourceType, string? objectKey) =>
        $"{GetRunScopeId()}|{BuildRoomScope(room)}|{sourceType}|{objectKey}|lootDrop";

    /// <param name="ordinal">Distinguishes events of one kind. 0 if it happens only once.</param>
    public static string BuildRoomEventKey(Room? room, string? eventCategory, int ordinal = 0)
    {
        string key = $"{GetRunScopeId()}|{BuildRoomScope(room)}|event_{eventCategory}";
        return ordinal == 0 ? key : Text($"{key}|ord_{ordinal}");
    }

    /// <summary>The same key always gives the same numbers, from the first one on.</summary>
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
