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

        /// <summary>As many floors it has.</summary>
        public int roomCount = 1;

        /// <summary>Otherwise the rooms come in the order of the database, again and again.</summary>
        public bool randomOrder;

        /// <summary>In cells. Its one boss comes when the hero has gone so far towards him.</summary>
        public int bossComesAfter = 7;

        /// <summary>In cells. One who stands nearer to where the hero begins is there at once.</summary>
        public int bossHeldFrom = 7;

        /// <summary>The room of saves that name none.</summary>
        public Template? prefab;

        public bool Validate([NotNullWhen(false)] out string? issue)
        {
            issue = FindIssue();
            return issue is null;
        }

        /// <summary>By its name, or else by its number; null when the room is no longer there.</summary>
        public RoomPrefabEntry? ResolveSavedRoomEntry(RoomMinimalSave? saved)
        {
            if (saved is null || saved.type != roomType)
                return null;
            RoomPrefabEntry[] rooms = Array.FindAll(roomDatabase.allRooms, room =>
                room.prefab is not null && room.roomType == roomType
            );
            bool hasName = !string.IsNullOrEmpty(saved.prefabName);
            if (hasName && Array.Find(rooms, room => room.PrefabNameForSave == saved.prefabName) is { } named)
                return named;
            if (saved.prefabRoomNumber >= 1)
                return Array.Find(rooms, room =>
                    room.stageCode == saved.prefabStageCode && room.roomNumber == saved.prefabRoomNumber
                );
            bool namesNone = !hasName && saved.prefabRoomNumber == 0;
            return namesNone && prefab is not null ? Array.Find(rooms, room => room.prefab == prefab) : null;
        }

        string? FindIssue()
        {
            if (roomCount < 1 || roomType == RoomType.Empty || roomDatabase.allRooms.Length == 0)
                return "A RoomDatabase with rooms, a room type and a positive room count are required.";
            Dictionary<string, Template> named = [];
            foreach (RoomPrefabEntry room in roomDatabase.allRooms)
            {
                if (
                    room.prefab is not { } template
                    || room.roomType != roomType
                    || template.Get<RoomController>() is null
                )
                    return $"Every database entry requires room type {roomType} and a prefab with RoomController.";
                if (!named.TryAdd(room.PrefabNameForSave, template) && named[room.PrefabNameForSave] != template)
                    return $"Different prefabs cannot share the saved name '{room.PrefabNameForSave}'.";
            }
            return null;
        }
    }
}
