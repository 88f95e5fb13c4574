using System.Numerics;
using Engine;

/// <summary>Presses whatever can be pressed, first what was pressed least, and leaves whatever has opened.</summary>
sealed class Curiosity(Func<GameDriver> played, Random chance, Findings wrong, Func<string> where)
{
    /// <summary>As long as an ordinary hand takes to press what it sees.</summary>
    const float SeeingSeconds = 0.42f;
    const float WaitingSeconds = 1;
    const int MostTries = 12,
        ToldPresses = 4;

    /// <summary>What would end the account, and with it the day.</summary>
    static readonly string[] _never = ["Deletion", "Logout", "SignOut"];

    readonly Dictionary<string, int> _pressed = [];
    readonly List<string> _row = [];
    readonly HashSet<string> _stuck = [];

    static PopupUI? Open => UIManager.Instance.CurrentOpenPopup;

    /// <summary>What he has pressed last, one after the other.</summary>
    public string Newest => string.Join(" > ", _row.TakeLast(ToldPresses));

    public int Kinds => _pressed.Count;

    public void Press()
    {
        GameDriver driver = played();
        var reach = new ElementsInReach();
        reach.Look();
        Touchable? element = reach
            .All.Where(static one => !_never.Any(Name(one).Contains))
            .OrderBy(one => _pressed.GetValueOrDefault(Name(one)) + chance.Next(2))
            .ThenBy(_ => chance.Next())
            .FirstOrDefault();
        driver.Run(SeeingSeconds);
        if (element is null || ElementsInReach.PlaceOn(element) is not { } place)
            return;
        string name = Name(element);
        _row.Add(name);
        _pressed[name] = _pressed.GetValueOrDefault(name) + 1;
        driver.Tap(place);
        driver.Run(WaitingSeconds);
    }

    /// <summary>
    /// Goes back until nothing is open any more, or only a question of the run, which whoever plays it answers.
    /// </summary>
    public void Leave()
    {
        GameDriver driver = played();
        var answers = new Visitor(driver, chance);
        for (int tries = 0; Open is { } popup and not (ResurrectPopupUI or KarmaSelectUI); tries++)
        {
            if (tries == MostTries)
            {
                if (_stuck.Add(popup.Object.Name))
                    wrong.Add(
                        $"Not so: whatever opens can be left. {popup.Object.Name} stays after {Newest} ({where()})"
                    );
                UIManager.Instance.ForceCloseAll();
                return;
            }
            if (popup is BlessBingoPopup)
                answers.Answer();
            else if (
                popup.closeButton is { } close
                && chance.Next(2) == 0
                && ElementsInReach.PlaceOn(close) is { } place
            )
                driver.Tap(place);
            else
                driver.Press(Key.Escape);
            driver.Run(WaitingSeconds);
        }
    }

    static string Name(Touchable one) =>
        $"{one.Object.GetInParents<PopupUI>()?.Object.Name}: {one.Object.Parent?.Name}/{one.Object.Name}";
}
