using Engine;

/// <summary>
/// Draws the rooms of a stage. The numbers come in a fixed order, since a run that goes on draws them again: the
/// stage's seed gives a second one, and that one decides each floor.
/// </summary>
public static class StagePlan
{
    static readonly IReadOnlyList<RoomType> _tutorial =
    [
        RoomType.Tutorial1,
        RoomType.Tutorial2,
        RoomType.Tutorial3,
        RoomType.Tutorial4,
        RoomType.Tutorial5,
        RoomType.Tutorial6,
    ];

    /// <param name="definition">Of a stage that is to be played, and so has rules for its rooms.</param>
    /// <param name="secretChance">How often a floor hides a secret room.</param>
    public static StageData Draw(StageManager.LinearStageDefinition definition, int seed, float secretChance)
    {
        SeededChance first = Begin(seed);
        int derived = DrawSeed(first);
        int floors = definition.ResolveFloorCount(first);
        return new(
            1,
            definition.stageType == StageType.Tutorial
                ? [.. _tutorial]
                : DrawFloors(definition.roomRules!, floors, new SeededChance(derived), secretChance),
            derived
        );
    }

    /// <summary>The seed that rooms and records of the stage are known by.</summary>
    public static int DrawSeed(int seed) => DrawSeed(Begin(seed));

    static SeededChance Begin(int seed) => new(seed == 0 ? 1 : seed);

    static int DrawSeed(IChance first) =>
        first.Next(int.MinValue, int.MaxValue) is not 0 and var derived ? derived : first.Next(1, int.MaxValue);

    /// <summary>
    /// The last one is the boss. It costs a number all the same, or floors of older runs would change.
    /// </summary>
    static List<RoomType> DrawFloors(
        StageManager.LinearStageRoomRules rules,
        int floors,
        IChance chance,
        float secretChance
    )
    {
        var sequence = new List<RoomType>(floors);
        for (int floor = 0; floor < floors; floor++)
            sequence.Add(DrawRoom(rules, chance, secretChance));
        sequence[^1] = RoomType.Boss;
        return sequence;
    }

    static RoomType DrawRoom(StageManager.LinearStageRoomRules rules, IChance chance, float secretChance)
    {
        RoomType room =
            rules.combatWithSecretRoom != RoomType.Empty && chance.NextDouble() < secretChance
                ? rules.combatWithSecretRoom
                : rules.combatRoom;
        return room is RoomType.Boss or RoomType.Empty or RoomType.Start ? RoomType.CombatNoSecret : room;
    }
}
