/// <summary>Somebody takes an item.</summary>
/// <param name="Times">How often it counts.</param>
/// <param name="SpawnSeq">Its number in the run; 0 for what never lay in a room.</param>
/// <param name="LootObjectKey">What it came from.</param>
public readonly record struct Pickup(Character By, int Times, long SpawnSeq, string LootObjectKey);
