using Engine;

/// <summary>Places a thing of the given kind, if the stage has one and chance allows it.</summary>
public sealed class ChapterGridFeatureSpawner : Component, ITileMark
{
    public required GridFeatureType gridFeatureType;

    public void Place(Grid cell, RoomController room)
    {
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(
            room.roomData,
            $"feature_{gridFeatureType}_pick",
            cell.pos
        );
        if (
            DataManager
                .Instance.GetFeatureDB(gridFeatureType)
                ?.PickRandomForStage(room.GetEffectiveStageType(), chance) is
            { } thing
        )
            TileResolver.PlacePooled(thing, cell, room);
    }
}
