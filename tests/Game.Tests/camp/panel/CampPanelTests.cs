/*
 * Clicks the doors of the camp panel and checks which popup each opens, and checks separately how
 * the time until more food is written.
 */
using Engine;
using Xunit;

public sealed class CampPanelTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly CampPanelController _panel;

    public CampPanelTests()
    {
        _driver.SignIn();
        _driver.Open<FixedCanvasManager>().ForceCampPanelVisible();
        _panel = _driver.Find<CampPanelController>();
        _driver.Run(0.1f);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Mail_food_settings_and_quests_open_their_screens()
    {
        (FixedCanvasButtonBehaviour? Door, Type Screen)[] doors =
        [
            (_panel.postBtn, typeof(PostPopupUI)),
            (_panel.satietyChargeBtn, typeof(SatietyChargePopupUI)),
            (_panel.settingsBtn, typeof(SettingsPopupUI)),
            (_panel.questBtn, typeof(DailyQuestPopupUI)),
        ];
        foreach ((FixedCanvasButtonBehaviour? door, Type screen) in doors)
        {
            _driver.Click(door.button);
            _driver.Run(1);
            Assert.IsType(screen, UIManager.Instance.CurrentOpenPopup);
            _driver.Press(Key.Escape);
            // The next door is clicked right after this, so the popup must be gone and its
            // transition over. Otherwise the click would come while the old screen is still
            // closing.
            _driver.StepUntil(
                () => UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false },
                maxSeconds: 5
            );
        }
    }

    /// <summary>
    /// 125.7 s are cut to 125, which is 2 minutes and 5 seconds; rounding would give 02:06. Zero is
    /// still written out, and only a full store leaves the text empty.
    /// </summary>
    [Theory]
    [InlineData(125.7f, false, "02:05")]
    [InlineData(0, false, "00:00")]
    [InlineData(0, true, "")]
    public void Food_says_when_there_will_be_more(float seconds, bool isFull, string written) =>
        Assert.Equal(written, SatietyCount.Written(seconds, isFull));
}
