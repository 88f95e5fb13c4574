using System.Collections;
using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>
/// Plays a script, one line after the other, with the presses of a player. Places are canvas units, y upwards.
/// </summary>
sealed class Demo
{
    const float UntilSeconds = 30,
        BetweenKeysSeconds = 0.35f;

    readonly string _file;
    readonly string[] _lines;
    readonly Input _input;
    readonly DemoHands _hands;
    readonly DemoSight _sight;
    readonly IEnumerator _play;
    int _line;

    /// <param name="played">
    /// How many lines were played already, where the game has restarted in the middle of the demo.
    /// </param>
    public Demo(string file, Input input, Game game, int played)
    {
        _file = file;
        _input = input;
        _hands = new(input);
        _sight = new(game);
        _line = played;
        try
        {
            _lines = File.ReadAllLines(file);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            throw new DemoException($"{file} can't be read: {problem.Message}");
        }
        // A demo that has switched to fingers keeps using them after a restart.
        if (_lines.Take(played).Any(static line => line.Trim() == "fingers"))
            _hands.UseFingers();
        _play = Play();
    }

    public int Played => _line;

    /// <summary>The file in which the next picture is to be kept.</summary>
    public string? Shot { get; private set; }

    /// <summary>Plays on until the demo has to wait for something. False when it is over.</summary>
    public bool Step(double stepEnd)
    {
        _hands.Now = stepEnd - Clock.StepSeconds / 2;
        return _play.MoveNext();
    }

    public void ShotSaved(bool isEmpty)
    {
        if (isEmpty)
            throw Mistake($"there is nothing to see on {Shot}");
        Shot = null;
    }

    public DemoException Mistake(string what) => new($"{_file}:{_line}: {what}.");

    /// <summary>What each line does, except `quit`, which ends the demo before it gets here.</summary>
    IEnumerable Do(string line, string[] words) =>
        words switch
        {
            ["wait", var seconds] => _hands.Pause(Number(seconds)),
            ["until", .. var name, var seconds] when name.Length > 0 && IsNumber(seconds) => Until(
                Whole(name),
                Number(seconds)
            ),
            ["until", .. var name] => Until(Whole(name), UntilSeconds),
            // Presses these keys in turn until the thing appears: for what depends on luck.
            ["keys", .. var keys, "until", var name, var seconds] when keys.Length > 0 => PressUntil(
                name,
                Number(seconds),
                turn => _hands.Press(KeyOf(keys[turn % keys.Length]))
            ),
            // The same with a button, as on a phone.
            ["click", var button, "until", var name, var seconds] => PressUntil(name, Number(seconds), _ =>
                _hands.Press(MiddleOf([button]))
            ),
            // Walks to a thing, wherever chance has put it. Once the hero stands before it, the same key strikes it.
            ["walk", var thing, "until", var name, var seconds] => PressUntil(name, Number(seconds), _ =>
                _sight.WayTo(thing) is { } key ? _hands.Press(key) : null
            ),
            ["key", var name] => _hands.Press(KeyOf(name)),
            ["key", var name, var seconds] => _hands.Press(KeyOf(name), Number(seconds)),
            ["down" or "up", var name] => _hands.Hold(KeyOf(name), isDown: words[0] == "down"),
            ["type", _, ..] => Type(line[(line.IndexOf("type", StringComparison.Ordinal) + "type ".Length)..]),

            ["fingers"] => UseFingers(),
            ["click", .. var name] => _hands.Press(MiddleOf(name)),
            ["tap", var x, var y] => _hands.Press(Point(x, y)),
            ["hold", var name, var seconds] => _hands.Press(MiddleOf([name]), Number(seconds)),
            ["hold", var x, var y, var seconds] => _hands.Press(Point(x, y), Number(seconds)),
            ["drag", .. var names] when Array.IndexOf(names, "onto") is > 0 and var onto => _hands.Drag(
                MiddleOf(names[..onto]),
                MiddleOf(names[(onto + 1)..])
            ),
            ["drag", var x, var y, var toX, var toY] => _hands.Drag(Point(x, y), Point(toX, toY)),
            ["carry", .. var names] when Array.IndexOf(names, "onto") is > 0 and var onto => _hands.Carry(
                MiddleOf(names[..onto]),
                MiddleOf(names[(onto + 1)..])
            ),
            ["carry", var x, var y, var toX, var toY] => _hands.Carry(Point(x, y), Point(toX, toY)),
            ["drop"] => _hands.Drop(),
            ["scroll", .. var where, "up", var notches] => _hands.Scroll(PlaceOf(where), Number(notches)),
            ["scroll", .. var where, "down", var notches] => _hands.Scroll(PlaceOf(where), -Number(notches)),
            ["scroll", var list, "until", .. var name] => ScrollTo(Whole(name), list),

            ["shot", var file] => Save(file),
            _ => throw Mistake($"\"{line.Trim()}\" is no step"),
        };

    IEnumerator Play()
    {
        foreach (string line in _lines.Skip(_line))
        {
            _line++;
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#')
                continue;
            if (words is ["quit"])
                yield break;
            foreach (object? step in Do(line, words))
                yield return step;
        }
    }

    IEnumerable Until(string name, float seconds)
    {
        double end = _hands.Now + seconds;
        while (IsMissing(name, end, seconds))
            yield return null;
    }

    /// <param name="press">What to press each time, or null for nothing.</param>
    IEnumerable PressUntil(string name, float seconds, Func<int, IEnumerable?> press)
    {
        double end = _hands.Now + seconds;
        for (int turn = 0; IsMissing(name, end, seconds); turn++)
        {
            double next = _hands.Now + BetweenKeysSeconds;
            if (press(turn) is { } pressed)
                foreach (object? step in pressed)
                    yield return step;
            while (_hands.Now < next && IsMissing(name, end, seconds))
                yield return null;
        }
    }

    /// <summary>
    /// Scrolls the list until the middle of the thing is in sight. While a row isn't laid out, nobody knows where it
    /// lies: it is looked for further down first, and then further up.
    /// </summary>
    IEnumerable ScrollTo(string name, string list)
    {
        double upwardsFrom = _hands.Now + UntilSeconds,
            end = upwardsFrom + UntilSeconds;
        Area seen = AreaOf(list);
        while (true)
        {
            float height = _sight.AreaOf(name)?.Middle.Y
                ?? (_hands.Now > upwardsFrom ? float.MaxValue : float.MinValue);
            if (height >= seen.Least.Y && height <= seen.Most.Y)
                yield break;
            if (_hands.Now > end)
                throw Mistake($"\"{name}\" can't be scrolled to");
            _hands.Wheel(seen.Middle, height > seen.Most.Y ? 1 : -1);
            foreach (object? step in _hands.Pause(BetweenKeysSeconds))
                yield return step;
        }
    }

    IEnumerable UseFingers()
    {
        _hands.UseFingers();
        yield break;
    }

    IEnumerable Type(string text) => _input.Field is null ? throw Mistake("no text field is open") : _hands.Type(text);

    IEnumerable Save(string file)
    {
        Shot = file;
        while (Shot is not null)
            yield return null;
    }

    bool IsMissing(string name, double end, float seconds)
    {
        if (_sight.Find(name) is not null)
            return false;
        return _hands.Now < end ? true : throw Mistake($"\"{name}\" did not come within {seconds} s");
    }

    Area AreaOf(string name) => _sight.AreaOf(name) ?? throw Mistake($"there is no \"{name}\" to click");

    Vector2 MiddleOf(string[] name) => AreaOf(Whole(name)).Middle;

    /// <summary>Two numbers, or the name of a thing.</summary>
    Vector2 PlaceOf(string[] where) =>
        where.Length == 2 && IsNumber(where[0]) ? Point(where[0], where[1]) : MiddleOf(where);

    /// <summary>Names may contain spaces.</summary>
    static string Whole(string[] name) => string.Join(' ', name);

    // By itself, TryParse would take "9" for the ninth of all keys, and not for the key that says 9.
    Key KeyOf(string name) =>
        Enum.TryParse(name is [>= '0' and <= '9'] ? $"Digit{name}" : name, true, out Key key) && Enum.IsDefined(key)
            ? key
            : throw Mistake($"there is no key \"{name}\"");

    /// <summary>A place on the canvas. Negative numbers lie beside it.</summary>
    Vector2 Point(string x, string y) => new(Coordinate(x), Coordinate(y));

    float Coordinate(string text) => text.StartsWith('-') ? -Number(text[1..]) : Number(text);

    static bool IsNumber(string text) => double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out _);

    float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) && number >= 0
            ? number
            : throw Mistake($"\"{text}\" is no number");
}

/// <summary>A step of a demo can't be done.</summary>
sealed class DemoException(string message) : Exception(message);
