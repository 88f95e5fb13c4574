using Engine;
using Xunit;

public sealed class CheatPanelTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", isDeveloper: true);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_key_opens_its_page_over_the_waiting_game_and_escape_gives_it_back()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.KeyDown(Key.W);
        _driver.Press(Key.F5);
        Assert.Equal((true, true, 0f), (CheatManager.IsAnyPanelOpen, GameManager.Instance!.onPopupOpen, _driver.Game.Clock.Scale));
        _driver.Press(Key.D);
        _driver.Press(Key.Escape); // To the list, on a phone.
        Assert.True(CheatManager.IsAnyPanelOpen);
        _driver.Press(Key.Escape);
        Assert.Equal((false, false, 1f), (CheatManager.IsAnyPanelOpen, GameManager.Instance!.onPopupOpen, _driver.Game.Clock.Scale));
        Grid? before = hero.ThisGrid;
        _driver.Run(1);
        Assert.Equal(before, hero.ThisGrid);
        Assert.Null(UIManager.Instance!.CurrentOpenPopup);
    }

    [Fact]
    public void A_press_acts_once_and_its_value_is_seen_at_once()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        hero.HealthSystem!.SetCurrentHealth(10, 0);
        _driver.Press(Key.F5);
        Press("cheat.heal");
        Assert.Equal(hero.HealthSystem.MaxHp, hero.HealthSystem.CurrentHp);
        Assert.Contains(Cells, cell => cell.label.Value.EndsWith($"{hero.HealthSystem.MaxHp} / {hero.HealthSystem.MaxHp}", StringComparison.Ordinal));
        float attack = hero.AttackDamage;
        Press("cheat.add_percent", 20);
        Press("cheat.add_percent", 20);
        Assert.Equal(MathF.Round(attack * 1.44f), hero.AttackDamage);
    }

    List<PanelCell> Cells
    {
        get
        {
            var cells = new List<PanelCell>();
            _driver.Find<CheatScreen>().page.Object.GetAllInChildren(cells);
            return cells;
        }
    }

    void Press(string text, params object?[] values)
    {
        string wanted = Game.Of<Texts>().Format(text, values);
        _driver.Click(Cells.Find(cell => cell.label.Value == wanted) ?? throw new InvalidOperationException($"No \"{wanted}\" is in sight."));
    }
}
