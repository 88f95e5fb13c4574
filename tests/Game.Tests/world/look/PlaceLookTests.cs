/*
 * Checks the looks of places against the game's real content, in a scene that shows one place at a
 * time. Some tests go through all places or stages, so new content is tested as soon as it is
 * added; others lay out one room and look at the objects that hang or live there. Each test starts
 * and disposes its own driver.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PlaceLookTests
{
    [Fact]
    public void Every_place_can_be_walked_through_and_has_walls_of_its_own()
    {
        using var driver = GameDriver.Start("scene-places");
        RoomLook look = driver.Find<RoomLook>();
        var seen = new List<PlaceLook>();
        // The right key leads to the next place, and the walk ends at the first one seen before.
        // The count below then proves that no place was left out of the round.
        while (!seen.Contains(look.place))
        {
            seen.Add(look.place);
            Assert.Equal(look.place.dark, driver.Game.Drawing.Dark);
            driver.Press(Key.Right);
            driver.Run(0.1f);
        }
        Assert.Equal(driver.Content.All<PlaceLook>().Count(), seen.Count);
        Assert.Equal(seen.Count, seen.Select(place => place.wall).Distinct().Count());
    }

    [Fact]
    public void Somebody_lives_beside_the_rooms_of_each_place()
    {
        using var driver = GameDriver.Start("scene-places");
        PlaceLook[] lived = [.. Game.Of<Content>().All<PlaceLook>().Where(place => place.neighbours.Length > 0)];
        Assert.NotEmpty(lived);
        foreach (PlaceLook place in lived)
            Assert.All(place.neighbours, beside =>
                Assert.Contains(string.Concat(beside.floor), letter =>
                    place.sitting.Contains(letter) || place.scurrying.Contains(letter)
                )
            );
        RoomLook look = driver.Find<RoomLook>();
        look.place = driver.Content.Get<PlaceLook>("prison");
        // The room is laid again after the place is set, so that the dwellers gathered below
        // belong to the prison.
        look.Lay(7, 9);
        var all = new List<Sprite>();
        driver.Find<Dwellers>().Object.GetAllInChildren(all);
        Vector2[] places = [.. all.Select(one => one.Object.Position)];
        driver.Run(4);
        // One moved sprite within four seconds is enough, since some dwellers may just sit.
        Assert.Contains(all.Zip(places), one => one.First.Object.Position != one.Second);
    }

    [Fact]
    public void Each_third_of_a_stage_has_its_own_air_and_emblem()
    {
        using var driver = GameDriver.Start("scene-places");
        PlaceLook[] stages =
        [
            .. Game.Of<Content>()
                .All<PlaceLook>()
                .Where(place => place.stage is not (StageType.None or StageType.Camp)),
        ];
        Assert.NotEmpty(stages);
        foreach (PlaceLook place in stages)
        {
            PlaceLook[] floors = [.. Enumerable.Range(0, 10).Select(floor => place.OnFloor(floor, 10))];
            // Ten floors show exactly three values of darkness, and floor 2 still shares that of
            // floor 0.
            Assert.Equal((3, floors[0].dark), (floors.Select(floor => floor.dark).Distinct().Count(), floors[2].dark));
            // The first floor of each tells that a new one begins.
            int[] first = [.. Enumerable.Range(0, 10).Where(floor => floors[floor].emblem is not null)];
            // Ten floors split into 4, 3 and 3, as floor * 3 / 10 in whole numbers does: 3 gives
            // 0, 4 gives 1 and 7 gives 2.
            Assert.Equal([0, 4, 7], first);
            Assert.Distinct(first.Select(floor => floors[floor].emblem));
            // The stage's own look must stay without an emblem, so OnFloor may not write its
            // result into it.
            Assert.Null(place.emblem);
        }
    }

    [Theory]
    [InlineData(2, "-0.3 4.3")]
    [InlineData(3, "0.7 4.25")]
    [InlineData(4, "1.7")]
    public void Lamps_hang_beside_the_door_as_far_as_its_wall_goes(int door, string lamps)
    {
        using var driver = GameDriver.Start("scene-places");
        RoomLook look = driver.Find<RoomLook>();
        // The room is 5 wide and the door lies in row 6, just beyond its top row. Lamps hang 2.3
        // to each side: door 2 gives -0.3 and 4.3. For door 3 the right one would be at 5.3 and is
        // drawn in to 4.25; for door 4 it would be at 6.3 and is left out.
        look.Lay(new(5, 6), [(new(door, 6), null)]);
        float[] hung =
        [
            .. look
                .Hung.Where(static thing => thing.Name == "Torch")
                .Select(static lamp => MathF.Round(lamp.LocalPosition.X, 2))
                .Order(),
        ];
        Assert.Equal(lamps, string.Join(' ', hung));
    }

    /// <summary>A hidden corner may lie right beside a door.</summary>
    [Fact]
    public void What_hangs_over_a_door_lies_before_the_rock_of_a_hidden_corner()
    {
        using var driver = GameDriver.Start("scene-places");
        PlaceLook place = driver.Content.Get<PlaceLook>("prison");
        SceneObject rock = new("Rock"),
            door = new("Door");
        // The rule of the shape sets column 0 apart, and the covered cell 0,1 lies in that column.
        Masonry.Cover(rock, place, new(new(3, 3, static (x, _) => x > 0), place.neighbours), [new(0, 1)]);
        // Crests of all stretches are gathered on one door, so that the lowest of them is
        // measured; stretches without a crest are skipped.
        foreach (PlaceStretch floors in place.stretches)
            floors.crest?.Copy(door);
        (List<TileLayer> tiles, List<Sprite> crests) = ([], []);
        rock.GetAllInChildren(tiles);
        door.GetAllInChildren(crests);
        // Even an equal order fails, because the lowest crest must be at least one above the
        // highest tile. Min and Max throw on empty lists, so missing crests or tiles fail too.
        Assert.InRange(crests.Min(static crest => crest.order), tiles.Max(static tile => tile.order) + 1, int.MaxValue);
    }
}
