using Engine;

/// <summary>
/// Places walls, floors and pillars that look as they do in the stage. Each kind of room has its own list of places
/// where the look is searched for (<see cref="LookUps"/>); the first hit counts.
/// </summary>
static class ThemedPiece
{
    /// <summary>The kind of room whose pieces are used for all kinds that have none of their own.</summary>
    const RoomType Generic = RoomType.CombatNoSecret;

    public static void Place(ThemedObjectType piece, Grid cell, RoomController room)
    {
        RoomType type = room.Type;
        StageType stage = room.GetEffectiveStageType();
        // Floors and walls are the same everywhere and by far the most.
        IChance? chance = piece is ThemedObjectType.Floor or ThemedObjectType.WallHorA
            ? null
            : RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, "theme_pick", cell.pos);
        foreach ((StageType look, RoomType kind) in LookUps(type, stage))
        {
            if (Find(look, kind, piece, chance) is not { } template)
                continue;
            if (type == RoomType.KarmaShop && kind == Generic)
                Log.Warning(
                    $"[RoomVisual] Generic tile fallback used for side room. roomType={type}, stage={stage}, "
                        + $"objectType={piece}, prefab={template}, source=CampGeneric"
                );
            TileResolver.PlacePooled(template, cell, room);
            return;
        }
        Log.Warning(
            $"[RoomVisual] Chapter tile lookup failed. roomType={type}, stage={stage}, objectType={piece}, "
                + $"allowGenericFallback={MayBePlain(type)}"
        );
    }

    static IEnumerable<(StageType Look, RoomType Kind)> LookUps(RoomType type, StageType stage)
    {
        if (type == RoomType.KarmaShop)
            return [(stage, type), (StageType.Camp, type), (StageType.Camp, Generic), (StageType.Prison, type)];
        if (type == RoomType.Lobby && stage is StageType.Prison or StageType.Sewer)
            return [(stage, Generic), (StageType.Prison, Generic)];
        if (type == RoomType.Lobby)
            return [(stage, type), (StageType.Prison, type), (StageType.Camp, type)];
        return MayBePlain(type)
            ? [(stage, type), (stage, Generic), (StageType.Prison, type), (StageType.Prison, Generic)]
            : [(stage, type), (StageType.Prison, type)];
    }

    static Template? Find(StageType look, RoomType kind, ThemedObjectType piece, IChance? chance) =>
        DataManager.Instance.TileThemeDB.GetUniquePrefab(StageTypeConverter.StageTypeToFlag(look), kind, piece, chance);

    /// <summary>
    /// Whether the room may look like a common fight: the rooms of a run may (they have the numbers from 100 to 599),
    /// but not those beside its floors.
    /// </summary>
    static bool MayBePlain(RoomType type) => (int)type is >= 100 and <= 599 && !Room.IsKindBesideFloors(type);
}
