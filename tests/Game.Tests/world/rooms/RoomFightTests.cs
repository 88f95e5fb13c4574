/*
 * Plays seeded room fights through RoomFights.Play, where null means there is no complaint.
 */
using Xunit;

public sealed class RoomFightTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(14)]
    [InlineData(40)]
    public void A_room_left_in_the_middle_of_a_fight_is_the_same_room_again_and_can_be_cleared(int seed) =>
        Assert.Null(RoomFights.Play(seed, []));
}
