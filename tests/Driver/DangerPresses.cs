using Engine;
using OutGame.Auth;

/// <summary>
/// Presses at random on the page of the developer panel whose buttons can't be undone. A button may act only when it is
/// pressed a second time, soon after the first and with no other press in between. This class remembers what was
/// pressed and when, and so finds out when anything else happens.
/// </summary>
public sealed class DangerPresses(GameDriver driver, Random dice)
{
    const string Astra = "cheat.account.astra",
        Reset = "cheat.account.reset",
        Swap = "cheat.account.swap",
        Again = ".again";

    /// <summary>Astra's level is set to this before each press. The button that resets Astra sets it to 0.</summary>
    const int Level = 7;

    const double SecondsToConfirm = 5;

    /// <summary>So near to the end of these seconds, nobody can say whether a press still confirms.</summary>
    const double BlurSeconds = 0.4;

    readonly int _changes = AccountRestartCoordinator.CurrentAttemptId;

    /// <summary>The button that would act if it were pressed again.</summary>
    string? _armed;

    double _pressedAt;
    bool _isOpen;
    int _level = driver.Find<SaveLoadDataManager>().Server.astraAttackLevel;

    /// <summary>How many times two presses have reset Astra.</summary>
    public int Confirmed { get; private set; }

    static CheatManager Panel => CheatManager.Instance;

    /// <summary>Makes the next press. Returns what is wrong after it, or null.</summary>
    public string? Next()
    {
        if (!CheatManager.IsAnyPanelOpen)
            Turn();
        if (!_isOpen)
            Fold();
        // Mostly it presses the button that resets Astra, and now and then does something that must disarm it.
        switch (dice.Next(10))
        {
            case 0:
                Fold();
                break;
            case 1:
                Panel.SetActiveCategory(CheatCategory.CombatSettings);
                Turn();
                break;
            case 2:
                Panel.SetActivePanel(CheatPanelKind.None);
                break;
            case 3:
                driver.Run(dice.Next(7));
                break;
            case 4 when _armed != Reset:
                return Press(Reset);
            case 5 when _armed != Swap:
                return Press(Swap);
            default:
                return Press(Astra);
        }
        return Wrong();
    }

    void Turn()
    {
        Panel.SetActiveCategory(CheatCategory.Account);
        _armed = null;
        _isOpen = false;
    }

    void Fold()
    {
        Click(_isOpen ? "cheat.account.close" : "cheat.account.open");
        _armed = null;
        _isOpen = !_isOpen;
    }

    string? Press(string button)
    {
        // The page is rebuilt several times a second, and must still know that this button was pressed.
        driver.Run(0.3f + dice.Next(3) * 0.1f);
        if (Math.Abs(driver.Game.Clock.RealTime - _pressedAt - SecondsToConfirm) < BlurSeconds)
            driver.Run(1);
        if (driver.Game.Clock.RealTime - _pressedAt > SecondsToConfirm)
            _armed = null;
        bool confirms = _armed == button;
        driver.Find<SaveLoadDataManager>().Server.astraAttackLevel = Level;
        Click(confirms ? button + Again : button);
        _armed = confirms ? null : button;
        _pressedAt = driver.Game.Clock.RealTime;
        _level = confirms ? 0 : Level;
        if (confirms)
            Confirmed++;
        return Wrong();
    }

    string? Wrong()
    {
        if (AccountRestartCoordinator.CurrentAttemptId != _changes)
            return "the account was changed";
        int level = driver.Find<SaveLoadDataManager>().Server.astraAttackLevel;
        return level == _level ? null : $"Astra is at {level} and should be at {_level}";
    }

    void Click(string text)
    {
        var cells = new List<PanelCell>();
        driver.Find<CheatScreen>().page.Object.GetAllInChildren(cells);
        string wanted = Game.Of<Texts>().Get(text);
        driver.Click(
            cells.Find(cell => cell.label.Value == wanted)
                ?? throw new InvalidOperationException($"No \"{wanted}\" is in sight.")
        );
    }
}
