using Engine;
using Xunit;

public sealed class MoonFestivalPlayTests
{
    [Fact]
    public void From_the_list_through_a_song_to_the_result_and_home()
    {
        using var night = new FestivalNight();
        string before = night.Borrowed;
        night.EnterSong();
        night.PlayToEnd();
        night.Driver.StepUntil(night.Covers.IsResultPanelVisible, 5);
        night.Driver.Run(5);
        Assert.Equal(("begin completed", "x400"), (string.Join(' ', night.Server.Asked), night.Covers.resultPanel!.moonEventRewardSlots[0].amountText!.Value));
        night.Driver.Click(night.Covers.resultPanel.moonEventConfirmButton!);
        night.Driver.Run(4);
        Assert.Equal((before, false), (night.Borrowed, MoonFestivalPlayController.IsRunning));
    }
}
