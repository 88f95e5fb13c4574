/*
 * Checks how a RaidParty is kept for each player and season in the KeyValueStore, and does so from
 * both sides. One test puts heroes in and compares the JSON that was written, the other writes
 * JSON first and looks at what EnsureLoaded makes of it. Both start a GameDriver and sign in
 * before they touch a party, because the key of the stored text holds the uid.
 */
using Engine;
using Xunit;

public sealed class RaidPartyStoreTests
{
    /// <summary>
    /// The key is spelled out here, so a change of its name or version in the game makes the test
    /// fail.
    /// </summary>
    static string Written(string uid, string season) =>
        Game.Of<KeyValueStore>().GetText($"border_blockade.party_loadout.v1.{uid}.{season}");

    static IEnumerable<PlayerType> HeroesOf(RaidParty party) =>
        party.Members.Select(static member => member.playerType);

    [Fact]
    public void A_hero_stands_once_and_each_season_has_its_party()
    {
        using var driver = GameDriver.Start();
        driver.SignIn("somebody");
        var party = new RaidParty();
        BorderBlockadeSeasonStatus first = new() { eventId = "one" },
            second = new() { eventId = "two" };
        party.EnsureLoaded(first);
        party.Put(0, new() { playerType = PlayerType.Warrior, skinIndex = 1 }, first);
        party.Put(2, new() { playerType = PlayerType.Mage }, first);
        // The Mage moves from her place to the first one, so the Warrior moves to hers.
        party.Put(0, new() { playerType = PlayerType.Mage, skinIndex = 2 }, first);
        Assert.Equal([PlayerType.Mage, PlayerType.Warrior], HeroesOf(party));
        // The middle place was never filled, yet it is written with zeros, so the heroes beside it
        // keep their places.
        Assert.Equal(
            """{"slots":[{"occupied":true,"playerType":1,"skinIndex":2},"""
                + """{"occupied":false,"playerType":0,"skinIndex":0}"""
                + """,{"occupied":true,"playerType":0,"skinIndex":1}]}""",
            Written("somebody", "one")
        );
        // The same object goes to a season without a party and back. The first season's heroes
        // must neither stay for the second nor be wiped by its emptiness.
        party.EnsureLoaded(second);
        Assert.Empty(HeroesOf(party));
        party.EnsureLoaded(first);
        Assert.Equal([PlayerType.Mage, PlayerType.Warrior], HeroesOf(party));
    }

    /// <summary>
    /// In the first case the skin -4 becomes 0, the unknown type 40 is dropped and so is the second
    /// Mage. In the second, null and {} are empty places and the Mage is lost because she stands
    /// fourth, behind the three places of a party. Broken JSON and JSON without slots both give an
    /// empty party instead of an exception.
    /// </summary>
    [Theory]
    [InlineData(
        """{"slots":[{"occupied":true,"playerType":1,"skinIndex":-4}"""
            + """,{"occupied":true,"playerType":40},{"occupied":true,"playerType":1}]}""",
        "Mage 0"
    )]
    [InlineData(
        """{"slots":[null,{"occupied":true,"playerType":0,"skinIndex":1},{},{"occupied":true,"playerType":1}]}""",
        "Warrior 1"
    )]
    [InlineData("{", "")]
    [InlineData("{}", "")]
    public void What_makes_no_sense_in_a_stored_party_is_left_out(string stored, string expected)
    {
        using var driver = GameDriver.Start();
        driver.SignIn("somebody");
        Game.Of<KeyValueStore>().SetText("border_blockade.party_loadout.v1.somebody.one", stored);
        var party = new RaidParty();
        party.EnsureLoaded(new() { eventId = "one" });
        Assert.Equal(
            expected,
            string.Join(" ", party.Members.Select(static member => $"{member.playerType} {member.skinIndex}"))
        );
    }
}
