/*
 * Checks how a season of the border blockade is configured: which ids unlock the Nightmare
 * difficulty, how its blessings get their tags, how it is looked up by name and which room it
 * takes. Most tests build a BorderBlockadeSeasonConfig by hand and call its methods directly.
 * Those that need real templates or the registry start a GameDriver first, because the content is
 * loaded by it.
 */
using Engine;
using Xunit;

public sealed class BorderBlockadeSeasonTests
{
    /// <summary>
    /// The part after the last underscore must be plain digits with a value from 2 up. The cases
    /// "+2" and " 2" are here because int.Parse accepts both by default, so parsing alone would let
    /// them through. The prefix is compared with its case, and null is answered with false, not
    /// with an exception.
    /// </summary>
    [Theory]
    [InlineData("border_blockade_season_2", true)]
    [InlineData("border_blockade_season_10", true)]
    [InlineData("border_blockade_season_1", false)]
    [InlineData("border_blockade_season_", false)]
    [InlineData("border_blockade_season_+2", false)]
    [InlineData("border_blockade_season_ 2", false)]
    [InlineData("border_blockade_season_2a", false)]
    [InlineData("Border_blockade_season_2", false)]
    [InlineData(null, false)]
    public void Later_seasons_have_more_health_and_a_nightmare(string? id, bool isLater)
    {
        Assert.Equal(isLater, BorderBlockadeSeasonConfig.SupportsExtendedCombat(id));
        // Every season here gets a config for each difficulty, Nightmare included. What differs
        // below therefore comes from the id and not from missing data: season 1 has the Nightmare
        // config and still doesn't give it out.
        var season = new BorderBlockadeSeasonConfig
        {
            configId = id ?? "",
            difficulties =
            [
                .. Enum.GetValues<BorderBlockadeDifficulty>()
                    .Select(difficulty => new BorderBlockadeDifficultyConfig { difficulty = difficulty }),
            ],
        };
        Assert.Equal(
            (isLater, isLater ? 6 : 5),
            (season.GetDifficulty(BorderBlockadeDifficulty.Nightmare) is not null, season.MaxDifficulty)
        );
        // There is a config for every named difficulty, yet 0 must find none.
        Assert.Null(season.GetDifficulty(0));
    }

    /// <summary>
    /// The first value is the expected tag, the others are the conditions of the blessing. Joker
    /// and Oblivion are passed over, so Joker, Oblivion, Chance gives Chance. When nothing else is
    /// left, as with Joker alone or no condition, the tag is Power.
    /// </summary>
    [Theory]
    [InlineData(BlessTag.Chance, BlessTag.Joker, BlessTag.Oblivion, BlessTag.Chance)]
    [InlineData(BlessTag.Power, BlessTag.Joker)]
    [InlineData(BlessTag.Power)]
    public void A_blessing_without_a_tag_takes_it_from_what_it_does(BlessTag tag, params BlessTag[] conditions)
    {
        Bless bless = BoardGame.Record(conditions);
        var season = new BorderBlockadeSeasonConfig
        {
            fixedBlessings = [bless],
            fixedBlessEntries = [new() { fixedTag = BlessTag.Scale }],
        };
        // The entry with the tag Scale has no blessing yet, so it is left out and the plain list
        // fixedBlessings is used. As soon as it gets one below, it takes the place of that list,
        // and its own tag wins over the derived one. Single shows that the two lists are not added
        // together.
        BorderBlockadeBlessEntry entry = Assert.Single(season.ResolveBlessEntries());
        Assert.Equal((bless, tag), (entry.bless, entry.fixedTag));
        season.fixedBlessEntries[0].bless = bless;
        Assert.Equal(BlessTag.Scale, Assert.Single(season.ResolveBlessEntries()).fixedTag);
    }

    [Fact]
    public void A_season_is_found_by_its_exact_name()
    {
        using GameDriver driver = GameDriver.Start();
        var seasons = BorderBlockadeSeasonRegistry.Load();
        // The space at the end matters: the name is not trimmed before the lookup.
        Assert.False(seasons.TryGet("border_blockade_season_1 ", out _));
        Assert.True(seasons.TryGet("border_blockade_season_1", out BorderBlockadeSeasonConfig? season));
        Assert.Equal("침식의 재앙", BorderBlockadeSeasonPresentation.ResolveText(season.presentation?.bossName));
        Assert.Equal("", BorderBlockadeSeasonPresentation.ResolveText(null));
    }

    [Fact]
    public void A_season_without_a_map_of_its_own_takes_the_first_room()
    {
        using GameDriver driver = GameDriver.Start();
        Template map = driver.Content.Get<Template>("wave-room");
        RoomDatabase rooms = Rooms(map);
        // Without a mapPrefab the first room of the list is taken, even one of type Combat. With a
        // mapPrefab both rooms fit by map, so only the room type can lead to "raid".
        Assert.Equal("other", new BorderBlockadeSeasonConfig().ResolveRoomEntry(rooms).prefabName);
        Assert.Equal(
            "raid",
            new BorderBlockadeSeasonConfig { mapPrefab = map }
                .ResolveRoomEntry(rooms)
                .prefabName
        );
    }

    [Fact]
    public void A_season_without_its_room_says_which_one_is_missing()
    {
        using GameDriver driver = GameDriver.Start();
        Assert.Equal(
            "[BorderBlockade] border_blockade_season_1: there are no rooms.",
            Assert
                .Throws<InvalidOperationException>(() => new BorderBlockadeSeasonConfig().ResolveRoomEntry(new()))
                .Message
        );
        RoomDatabase rooms = Rooms(driver.Content.Get<Template>("wave-room"));
        // This map is a real template that no room of the list uses. A season that names a map
        // must fail here instead of taking the first room as a season without one does.
        var lost = new BorderBlockadeSeasonConfig { mapPrefab = driver.Content.Get<Template>("room-door") };
        Assert.Equal(
            "[BorderBlockade] border_blockade_season_1: room-door is no room of the raid.",
            Assert.Throws<InvalidOperationException>(() => lost.ResolveRoomEntry(rooms)).Message
        );
    }

    /// <summary>A room of any fight and one of the raid, both with that map.</summary>
    static RoomDatabase Rooms(Template map) =>
        new()
        {
            allRooms =
            [
                new()
                {
                    prefabName = "other",
                    prefab = map,
                    roomType = RoomType.Combat,
                },
                new()
                {
                    prefabName = "raid",
                    prefab = map,
                    roomType = RoomType.BorderBlockade,
                },
            ],
        };
}
