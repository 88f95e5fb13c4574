/// <summary>What a room is cut out of. Nothing gets through.</summary>
public sealed class RoomWall : GridFeature, IStopsProjectiles;
