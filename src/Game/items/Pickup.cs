/// <summary>An item that a character has just taken.</summary>
/// <param name="Times">How many times the item gives what it is worth.</param>
/// <param name="SpawnSeq">The item's number in the run; 0 for one that never lay in a room.</param>
/// <param name="LootObjectKey">Names the thing that has dropped the item.</param>
public readonly record struct Pickup(Character By, int Times, long SpawnSeq, string LootObjectKey);
