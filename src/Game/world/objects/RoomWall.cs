/// <summary>The solid wall around a room. Nothing gets through.</summary>
public sealed class RoomWall : GridFeature, IStopsProjectiles;
