/// <summary>
/// Collects the places of a room where something may be hidden. When the hero enters, chance chooses a single one of
/// them. In one run it is always the same one.
/// </summary>
sealed class HiddenThings(RoomController room)
{
    readonly List<(SecretRoomObjectSpawner Spawner, Grid Cell)> _places = [];

    public void Add(SecretRoomObjectSpawner spawner, Grid cell) => _places.Add((spawner, cell));

    public void Spawn()
    {
        if (_places.Count == 0)
            return;
        int chosen = RoomRngKeyUtility
            .CreateDeterministicRoomRandom(room.roomData, "secret_ordinal")
            .Next(0, _places.Count);
        (SecretRoomObjectSpawner spawner, Grid cell) = _places[chosen];
        _places.Clear();
        TileResolver.PlaceHidden(spawner, cell, room);
    }
}
