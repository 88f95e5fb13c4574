using Xunit;

/// <summary>Saves and servers hold these numbers and names, so none of them can ever change again.</summary>
public sealed class IdentifierTests
{
    [Theory]
    // These stand behind gaps or end a range, so they are the first to move when a name is added.
    [InlineData(ItemIDType.DoubleSlingShot, 1024)]
    [InlineData(ItemIDType.ShadowStep, 1096)]
    [InlineData(ItemIDType.Champion, 1106)]
    [InlineData(ItemIDType.Mandrake, 1139)]
    [InlineData(ItemIDType.Minefield, 1158)]
    [InlineData(ItemIDType.ExplorersFound, 1161)]
    [InlineData(ItemIDType.TentacleTransmutation, 1180)]
    [InlineData(ItemIDType.EventCoin, 2036)]
    [InlineData(ItemIDType.TimedChocolate, 2051)]
    [InlineData(ItemIDType.StarDust, 3007)]
    [InlineData(ItemIDType.SlimeKingSlime, 3009)]
    [InlineData(ItemIDType.PhantasmStone, 4007)]
    [InlineData(EnemyType.MiniSlime, 4)]
    [InlineData(EnemyType.GoldenGhoul, 57)]
    [InlineData(EnemyType.CalamityErosion, 78)]
    [InlineData(EnemyType.Total, 90)]
    [InlineData(PlayerType.Total, 13)]
    [InlineData(StageType.Harbor, 26)]
    [InlineData(StageType.Gate, 45)]
    [InlineData(StageType.Sokoban, 99)]
    [InlineData(RoomType.NonCombatQuestGiver, 201)]
    [InlineData(RoomType.Sokoban, 507)]
    [InlineData(RoomType.Tutorial7, 907)]
    [InlineData(KarmaShopConsumableType.StarSeed, 8)]
    [InlineData(AchievementTriggerType.ClearChapterChapter2, 34)]
    public void Stored_numbers_stay(Enum name, int number) => Assert.Equal(number, Convert.ToInt32(name));

    [Theory]
    [InlineData(typeof(ItemIDType))]
    [InlineData(typeof(StageType))]
    [InlineData(typeof(RoomType))]
    [InlineData(typeof(EnemyType))]
    [InlineData(typeof(StatusType))]
    public void No_two_names_share_a_number(Type names) =>
        Assert.Equal(Enum.GetNames(names).Length, Enum.GetValuesAsUnderlyingType(names).Cast<int>().Distinct().Count());
}
