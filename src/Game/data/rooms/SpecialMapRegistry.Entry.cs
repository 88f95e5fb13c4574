using System.Diagnostics.CodeAnalysis;
using Engine;

public sealed partial class SpecialMapRegistry
{
    /// <summary>One special stage, and the rooms that it draws from.</summary>
    public sealed class Entry
    {
        public required StageType key;
        public required GameModeType gameMode;
        public required RoomType roomType;
        public SpecialMapTag[] tags = [];
        public required RoomDatabase roomDatabase;

        /// <summary>
        /// For a mode without a table of levels: the stage of the first campaign chapter that opens it, counted from 1.
        /// </summary>
        public int fromStage;

        /// <summary>How many floors the stage has.</summary>
        public int roomCount = 1;

        /// <summary>Without this, the rooms come in the order of the database, again and again.</summary>
        public bool randomOrder;

        /// <summary>
        /// For a stage with a single boss: how many cells the hero goes towards him before he appears.
        /// </summary>
        public int bossComesAfter = 7;

        /// <summary>In cells. A boss who stands nearer to where the hero begins is there at once.</summary>
        public int bossHeldFrom = 7;

        /// <summary>The room for old saves, which don't say in which one the hero was.</summary>
        public Template? prefab;

        public bool Validate([NotNullWhen(false)] out string? issue)
        {
            issue = FindIssue();
            return issue is null;
        }

        /// <summary>Finds the room by its name, or else by its number. Null when the room no longer exists.</summary>
        public RoomPrefabEntry? ResolveSavedRoomEntry(RoomMinimalSave? saved)
        {
            if (saved is null || saved.type != roomType)
                return null;
            RoomPrefabEntry[] rooms = roomDatabase.allRooms;
            bool hasName = !string.IsNullOrEmpty(saved.prefabName);
            if (hasName && Array.Find(rooms, room => room.PrefabNameForSave == saved.prefabName) is { } named)
                return named;
            if (saved.prefabRoomNumber >= 1)
                return Array.Find(rooms, room =>
                    room.stageCode == saved.prefabStageCode && room.roomNumber == saved.prefabRoomNumber
                );
            return !hasName && prefab is not null ? Array.Find(rooms, room => room.prefab == prefab) : null;
        }

        string? FindIssue()
        {
            if (roomCount < 1 || roomType == RoomType.Empty || roomDatabase.allRooms.Length == 0)
                return "A RoomDatabase with rooms, a room type and a positive room count are required.";
            Dictionary<string, Template> named = [];
            foreach (RoomPrefabEntry room in roomDatabase.allRooms)
            {
                if (room.roomType != roomType || room.prefab.Get<RoomController>() is null)
                    return $"Every database entry requires room type {roomType} and a prefab with RoomController.";
                if (!named.TryAdd(room.PrefabNameForSave, room.prefab) && named[room.PrefabNameForSave] != room.prefab)
                    return $"Different prefabs cannot share the saved name '{room.PrefabNameForSave}'.";
            }
            return null;
        }
    }
}

public enum SpecialMapTag
{
    /// <summary>The stage's rooms count as combat rooms.</summary>
    Combat = 0,

    /// <summary>The whole stage is the fight with one boss.</summary>
    SingleBoss = 1,
}
