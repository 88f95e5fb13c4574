using System.Text.RegularExpressions;
using Engine;
using Xunit;

public sealed class RoomLikenessTests
{
    /// <summary>Whoever has seen the one would think that he comes into it again.</summary>
    [Fact]
    public void No_two_rooms_of_a_place_are_nearly_alike()
    {
        const double NearlyAlike = 0.6;
        using GameDriver driver = GameDriver.Start();
        RoomPrefabEntry[] fights =
        [
            .. driver
                .Manager<DataManager>()
                .RoomDB.allRooms.Where(room => room.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret),
        ];
        var places = fights.ToLookup(room => room.stageCode, room => (room.prefab, Shape: ShapeOf(room.prefab)));
        Assert.Empty(
            from rooms in places
            from room in rooms
            from other in rooms.TakeWhile(other => other.prefab != room.prefab)
            let likeness = LikenessOf(room.Shape, other.Shape)
            where likeness > NearlyAlike
            select $"{room.prefab} and {other.prefab}: {likeness:0.00}"
        );
        Assert.Distinct(fights.Select(room => (room.roomType, room.stageCode, room.roomNumber)));
    }

    /// <summary>
    /// The plan without its outer walls. Foes, pots and altars don't tell a room from another, and any thing that
    /// stands there is like any other.
    /// </summary>
    static string[] ShapeOf(Template room) =>
        [
            .. Regex
                .Replace(Regex.Replace(room.Get<RoomPlan>().floor, "[eh4-9pXa?]", "."), @"[^#.≈_\s]", "o")
                .Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)[1..^1]
                .Select(row => row[1..^1]),
        ];

    /// <summary>How much of all that isn't bare floor is the same in both, also when one is mirrored.</summary>
    static double LikenessOf(string[] one, string[] other)
    {
        string[] mirrored = [.. other.Select(row => string.Concat(row.Reverse()))];
        // One of them may have more rows at its upper or at its lower end.
        return new[]
        {
            Compare(one, other),
            Compare(one, mirrored),
            Compare([.. one.Reverse()], [.. other.Reverse()]),
            Compare([.. one.Reverse()], [.. mirrored.Reverse()]),
        }.Max();

        static double Compare(string[] one, string[] two)
        {
            (char, char)[] seen =
            [
                .. from y in Enumerable.Range(0, Math.Max(one.Length, two.Length))
                from x in Enumerable.Range(0, Math.Max(one[0].Length, two[0].Length))
                let pair = (At(one, x, y), At(two, x, y))
                where pair != ('.', '.')
                select pair,
            ];
            return seen.Length == 0 ? 1 : seen.Count(pair => pair.Item1 == pair.Item2) / (double)seen.Length;
        }

        static char At(string[] rows, int x, int y) => y < rows.Length && x < rows[0].Length ? rows[y][x] : ' ';
    }
}
