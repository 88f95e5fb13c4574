using Engine;
using Xunit;

public sealed class BlessingInfoVisTests
{
    [Fact]
    public void What_an_altar_offers_gives_way_to_a_popup_and_comes_again()
    {
        using var driver = GameDriver.Start("ground");
        BlessingInfoVisController words = driver.Find<PopupCanvasManager>().blessingInfoVisController;
        words.Show(driver.Content.Get<Bless>("dokkaebi-club"), null);
        driver.Run(1);
        Assert.Equal((true, "치명타가 자주 터지고 더 아픕니다."), (words.IsVisible, words.detailText.Value));
        // Behind them they are read again, in colours that move.
        Color before = words.nameBehind.tint;
        driver.Run(0.5f);
        Assert.Equal(
            (words.nameText.Value, words.detailText.Value, true),
            (words.nameBehind.Value, words.detailBehind.Value, words.nameBehind.IsActive)
        );
        Assert.NotEqual(before, words.nameBehind.tint);
        SettingsPopupUI popup = Popups.Open<SettingsPopupUI>();
        driver.Run(0.3f);
        Assert.False(words.IsVisible);
        popup.Close();
        driver.Run(0.5f);
        Assert.True(words.IsVisible);
        words.Hide();
        driver.Run(0.5f);
        Assert.False(words.IsVisible);
    }

    [Fact]
    public void In_the_camp_it_lies_between_the_doors()
    {
        using var driver = GameDriver.Start("ground");
        HudPanels panels = driver.Open<FixedCanvasManager>().panels;
        BlessingInfoVisController words = driver.Find<PopupCanvasManager>().blessingInfoVisController;
        words.Show(driver.Content.Get<Bless>("dokkaebi-club"), null);
        driver.Run(1);
        float usual = words.frame.Size.X;
        panels.Show(isCamp: true);
        driver.Run(0.5f);
        Area told = words.frame.AreaOnCanvas;
        Assert.InRange(told.Least.X, DoorsOf("guests").Most.X, told.Most.X);
        Assert.InRange(told.Most.X, told.Least.X, DoorsOf("daily").Least.X);
        panels.Show(isCamp: false);
        driver.Run(0.5f);
        Assert.Equal(usual, words.frame.Size.X);

        Area DoorsOf(string name) => panels.campPanelRoot.Object.Find(name).Get<Box>().AreaOnCanvas;
    }

    [Fact]
    public void Marks_are_no_words() =>
        Assert.Equal("A\nB c", BlessingInfoVisController.StripRichText("A<br/><PowerStyle>B</PowerStyle> <size=3>c"));
}
