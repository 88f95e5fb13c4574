/*
 * Turns the lines of a text script into time-stamped input events for the game, as if a player had
 * made them. Play is a lazy iterator: each Step sets the present moment and lets it run until a
 * line has to wait, and the helpers that take time yield through it. Things are looked up by name
 * below the root of the scene tree, and pointer events aim at the middle of their boxes. The
 * moment, the pointer number and the lateness of the last pause outlast a line. A line that can't
 * be done ends the script with a DemoException.
 */
using System.Globalization;
using System.Numerics;
using Engine;

/// <summary>
/// Plays a script, one line after the other, with the presses of a player. Places are canvas units, y upwards.
/// </summary>
sealed class Demo
{
    /// <summary>
    /// BetweenKeysSeconds runs from the start of one press to the start of the next, so it includes
    /// PressSeconds. UntilSeconds also limits how long a list is scrolled.
    /// </summary>
    const double PressSeconds = 0.05,
        DragSeconds = 0.3,
        PickUpSeconds = 0.4,
        UntilSeconds = 30,
        BetweenKeysSeconds = 0.35;

    readonly string _file;
    readonly string[] _lines;
    readonly Input _input;
    readonly Game _game;
    readonly IEnumerator<bool> _play;
    /// <summary>
    /// Where the last "carry" ends. The "drop" line names no place, so it lets go here.
    /// </summary>
    Vector2 _held;
    /// <summary>
    /// Counts the lines begun, blank ones and remarks too. So it is both the line number in
    /// messages, from 1, and the number of lines a later Demo skips.
    /// </summary>
    int _line,
        _pointer;
    /// <summary>
    /// The lateness is what the last pause overran, from 0 to one step. Pause alone reads and sets
    /// it.
    /// </summary>
    double _now,
        _late;

    /// <param name="played">So many lines were played in the game before, which has begun anew since.</param>
    public Demo(string file, Input input, Game game, int played = 0)
    {
        (_file, _input, _game, _line) = (file, input, game, played);
        try
        {
            // A file that can't be read is reported like a bad line, as a DemoException.
            _lines = File.ReadAllLines(file);
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            throw new DemoException($"{file} can't be read: {problem.Message}");
        }
        // Runs no line yet: the body of an iterator starts with the first MoveNext, and by then
        // Step has set the time.
        _play = Play();
    }

    /// <summary>
    /// Includes the line under way, so if that line makes the game begin anew, the next Demo goes
    /// on after it instead of repeating it.
    /// </summary>
    public int Played => _line;

    /// <summary>The file in which the next picture is to be kept.</summary>
    public string? Shot { get; private set; }

    /// <summary>Goes on until something must be waited for; false at the end.</summary>
    public bool Step(double stepEnd)
    {
        // In the middle of the step that begins.
        _now = stepEnd - Clock.StepSeconds / 2;
        // The mistakes of a script come out of this call, since the lines run inside it.
        return _play.MoveNext();
    }

    public void ShotSaved(bool isEmpty)
    {
        // Thrown while Shot is still set, because the message names it.
        if (isEmpty)
            throw Mistake($"there is nothing to see on {Shot}");
        // Lets the "shot" line go on at the next Step.
        Shot = null;
    }

    IEnumerator<bool> Play()
    {
        foreach (string line in _lines.Skip(_line))
        {
            // Counted before anything can fail, so that a mistake names its own line.
            _line++;
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0][0] == '#')
                continue;
            double end;
            // The first fitting case wins. "drag a onto b c" has as many words as a drag between
            // two points, so the case with "onto" has to stand before that one; the same goes for
            // "carry".
            switch (words)
            {
                case ["wait", var seconds]:
                    foreach (bool step in Pause(Number(seconds)))
                        yield return step;
                    break;
                case ["until", .. var name]:
                    double limit = UntilSeconds;
                    // A number at the end is the limit: "until shop door 5" waits 5 s for "shop
                    // door". A single word is the name, even if it is a number.
                    if (name.Length > 1 && double.TryParse(name[^1], CultureInfo.InvariantCulture, out double given))
                        (limit, name) = (given, name[..^1]);
                    end = _now + limit;
                    // Ends when the thing is found; when time runs out, IsMissing throws instead.
                    while (IsMissing(name, end, (float)limit))
                        yield return true;
                    break;
                // One after the other, again and again: for what only luck brings.
                case ["keys", .. var keys, "until", var name, var seconds] when keys.Length > 0:
                    end = _now + Number(seconds);
                    // With the keys A and D the turns 0, 1, 2 press A, D, A. If the thing is there
                    // already, no key is pressed.
                    for (int turn = 0; IsMissing([name], end, Number(seconds)); turn++)
                    {
                        double next = _now + BetweenKeysSeconds;
                        foreach (bool step in Press(KeyOf(keys[turn % keys.Length]), PressSeconds))
                            yield return step;
                        while (_now < next && IsMissing([name], end, Number(seconds)))
                            yield return true;
                    }
                    break;
                // Wherever chance has put it. Standing before it, he strikes it.
                case ["walk", var thing, "until", var name, var seconds]:
                    end = _now + Number(seconds);
                    while (IsMissing([name], end, Number(seconds)))
                    {
                        double next = _now + BetweenKeysSeconds;
                        // Asked anew for each press, since hero and goal may have moved. Without a
                        // way he only waits and looks again.
                        if (WayTo(thing) is { } way)
                            foreach (bool step in Press(way, PressSeconds))
                                yield return step;
                        while (_now < next && IsMissing([name], end, Number(seconds)))
                            yield return true;
                    }
                    break;
                case ["key", var name, .. var rest] when rest.Length < 2:
                    foreach (bool step in Press(KeyOf(name), rest.Length == 1 ? Number(rest[0]) : PressSeconds))
                        yield return step;
                    break;
                case ["down" or "up", var name]:
                    // Nothing lets the key go by itself, so it can stay down over several lines
                    // until an "up" line.
                    _input.Feed(new(_now, words[0] == "down" ? InputKind.KeyDown : InputKind.KeyUp, KeyOf(name)));
                    yield return true;
                    break;
                // From here on it is played on a telephone, and not with a mouse.
                case ["fingers"]:
                    _pointer = 1;
                    break;
                case ["tap", var x, var y]:
                    foreach (bool step in Press(Point(x, y), Point(x, y), PressSeconds))
                        yield return step;
                    break;
                case ["hold", var x, var y, var seconds]:
                    foreach (bool step in Press(Point(x, y), Point(x, y), Number(seconds)))
                        yield return step;
                    break;
                case ["hold", var name, var seconds]:
                    // The place is taken once, so an element that moves during the hold isn't
                    // followed.
                    Vector2 held = AreaOf([name]).Middle;
                    foreach (bool step in Press(held, held, Number(seconds)))
                        yield return step;
                    break;
                // Names may hold blanks, so "onto" divides them: "drag red gem onto slot 2" takes
                // "red gem" to "slot 2". It must not come first, or there would be nothing to
                // drag.
                case ["drag", .. var names] when Array.IndexOf(names, "onto") is > 0 and var onto:
                    foreach (
                        bool step in Press(
                            AreaOf(names[..onto]).Middle,
                            AreaOf(names[(onto + 1)..]).Middle,
                            DragSeconds
                        )
                    )
                        yield return step;
                    break;
                case ["drag", var x, var y, var toX, var toY]:
                    foreach (bool step in Press(Point(x, y), Point(toX, toY), DragSeconds))
                        yield return step;
                    break;
                // Picked up and not let go, so that a picture can be taken before the drop.
                case ["carry", .. var names] when Array.IndexOf(names, "onto") is > 0 and var onto:
                    foreach (bool step in Carry(AreaOf(names[..onto]).Middle, AreaOf(names[(onto + 1)..]).Middle))
                        yield return step;
                    break;
                case ["carry", var x, var y, var toX, var toY]:
                    foreach (bool step in Carry(Point(x, y), Point(toX, toY)))
                        yield return step;
                    break;
                case ["drop"]:
                    _input.Feed(new(_now, InputKind.PointerUp, Pointer: _pointer, Place: _held));
                    yield return true;
                    break;
                case ["scroll", .. var where, "up" or "down", var notches]:
                    // A scroll event has no place of its own, so the pointer is moved there first.
                    // Two words of which the first begins with a digit are a point; anything else
                    // is a name.
                    _input.Feed(
                        new(
                            _now,
                            InputKind.PointerMove,
                            Pointer: _pointer,
                            Place: where.Length == 2 && char.IsAsciiDigit(where[0][0])
                                ? Point(where[0], where[1])
                                : AreaOf(where).Middle
                        )
                    );
                    // Place carries the notches in its Y here: "up 3" gives 3, "down 3" gives -3.
                    _input.Feed(
                        new(
                            _now,
                            InputKind.Scroll,
                            Place: new(0, words[^2] == "up" ? Number(notches) : -Number(notches))
                        )
                    );
                    yield return true;
                    break;
                // Up or down a list, until the middle of something is in sight.
                case ["scroll", var list, "until", .. var name]:
                    end = _now + UntilSeconds;
                    // The list is measured once, the height of the thing in each turn. For a list
                    // from 100 to 500, a middle at 50 scrolls down, one at 550 up, and one at 300
                    // ends the loop. What can't be found counts as lying far below, so the list
                    // goes down.
                    for (
                        Area seen = AreaOf([list]);
                        (Find(name)?.Get<Box>()?.AreaOnCanvas.Middle.Y ?? float.MinValue) is var height
                            && (height < seen.Least.Y || height > seen.Most.Y);

                    )
                    {
                        if (_now > end)
                            throw Mistake($"\"{string.Join(' ', name)}\" can't be scrolled to");
                        _input.Feed(new(_now, InputKind.PointerMove, Pointer: _pointer, Place: seen.Middle));
                        _input.Feed(new(_now, InputKind.Scroll, Place: new(0, height > seen.Most.Y ? 1 : -1)));
                        foreach (bool step in Pause(BetweenKeysSeconds))
                            yield return step;
                        // The height is read without AreaOf, so the layout has to be brought up to
                        // date here.
                        _game.Screens.Layout();
                    }
                    break;
                case ["click", .. var name]:
                    Vector2 middle = AreaOf(name).Middle;
                    foreach (bool step in Press(middle, middle, PressSeconds))
                        yield return step;
                    break;
                case ["type", _, ..]:
                    if (_input.Field is null)
                        throw Mistake("no text field is open");
                    // Cut from the whole line and not from the words, so that blanks within the
                    // text stay. The 5 covers "type" and one blank.
                    _input.Feed(
                        new(_now, InputKind.Text, Text: line[(line.IndexOf("type", StringComparison.Ordinal) + 5)..])
                    );
                    yield return true;
                    break;
                case ["shot", var file]:
                    Shot = file;
                    // The script stands still until ShotSaved clears Shot, without a limit.
                    while (Shot is not null)
                        yield return true;
                    break;
                case ["quit"]:
                    yield break;
                default:
                    // Known words with the wrong number of arguments end up here, too.
                    throw Mistake($"\"{line.Trim()}\" is no step");
            }
        }
    }

    /// <summary>
    /// No step follows the release, so the next line can begin at the same moment.
    /// </summary>
    IEnumerable<bool> Press(Key key, double seconds)
    {
        _input.Feed(new(_now, InputKind.KeyDown, key));
        foreach (bool step in Pause(seconds))
            yield return step;
        _input.Feed(new(_now, InputKind.KeyUp, key));
    }

    /// <summary>
    /// A pause ends with a step, mostly a little late. The next one makes up for it, so that a whole song can be played
    /// in time.
    /// </summary>
    IEnumerable<bool> Pause(double seconds)
    {
        // With steps of 0.1 s, a pause of 0.25 s begun at 0 ends at 0.3, 0.05 late. The next one
        // then ends at 0.5 and not at 0.6.
        double end = _now - _late + seconds;
        while (_now < end)
            yield return true;
        // At most one step is made up for, so a jump in time doesn't swallow the pauses after it.
        _late = Math.Min(_now - end, Clock.StepSeconds);
    }

    IEnumerable<bool> Press(Vector2 from, Vector2 to, double seconds)
    {
        _input.Feed(new(_now, InputKind.PointerDown, Pointer: _pointer, Place: from));
        foreach (bool step in Move(from, to, seconds))
            yield return step;
        _input.Feed(new(_now, InputKind.PointerUp, Pointer: _pointer, Place: to));
        // The game gets a step to answer the release before the next line looks for anything.
        yield return true;
    }

    /// <summary>
    /// Rests on the thing for PickUpSeconds before it moves, and sends no release.
    /// </summary>
    IEnumerable<bool> Carry(Vector2 from, Vector2 to)
    {
        _held = to;
        _input.Feed(new(_now, InputKind.PointerDown, Pointer: _pointer, Place: from));
        double end = _now + PickUpSeconds;
        while (_now < end)
            yield return true;
        foreach (bool step in Move(from, to, DragSeconds))
            yield return step;
    }

    IEnumerable<bool> Move(Vector2 from, Vector2 to, double seconds)
    {
        double start = _now;
        while (_now < start + seconds)
        {
            // Waits first, so that the move below is reckoned with the new time. The share is
            // capped at 1: 0.32 s into a drag of 0.3 s, the pointer is at its goal and not beyond.
            yield return true;
            if (from != to)
                _input.Feed(
                    new(
                        _now,
                        InputKind.PointerMove,
                        Pointer: _pointer,
                        Place: Vector2.Lerp(from, to, (float)Math.Min(1, (_now - start) / seconds))
                    )
                );
        }
    }

    /// <summary>
    /// Looks before it checks the time, so what turns up at the last moment still counts. The limit
    /// serves only the message.
    /// </summary>
    bool IsMissing(string[] name, double end, float limit) =>
        Find(name) is null
        && (_now < end ? true : throw Mistake($"\"{string.Join(' ', name)}\" did not come within {limit} s"));

    /// <summary>
    /// He comes from below, so that what flies off under his blow flies up to the boss. Null while one of them isn't
    /// there.
    /// </summary>
    Key? WayTo(string thing)
    {
        if (
            Find([thing]) is not { } goal
            || GameManager.InstanceOrNone?.ActivePlayer is not { ThisGrid: { } cell } hero
        )
            return null;
        // A goal 2 to the right at the same height gives S while the cell below is walkable,
        // otherwise D. Right above him it gives W. In his own column but not above him, he
        // sidesteps with D if the cell below is walkable.
        Vector2 way = goal.Position - hero.Object.Position;
        bool isBeside = MathF.Abs(way.X) > 0.5f;
        if (way.Y < 0.5f && GridRepository.Instance.GetGridAt(cell.x, cell.y - 1) is { IsWalkable: true })
            return isBeside ? Key.S : Key.D;
        return !isBeside ? Key.W
            : way.X > 0 ? Key.D
            : Key.A;
    }

    // "9" is the key with that sign, and not the ninth of all keys.
    Key KeyOf(string name) =>
        Enum.TryParse(name is [>= '0' and <= '9'] ? $"Digit{name}" : name, true, out Key key) && Enum.IsDefined(key)
            ? key
            : throw Mistake($"there is no key \"{name}\"");

    Area AreaOf(string[] name)
    {
        // Places may be out of date after earlier input, so the layout comes before the look.
        _game.Screens.Layout();
        return Find(name)?.Get<Box>()?.AreaOnCanvas
            ?? throw Mistake($"there is no \"{string.Join(' ', name)}\" to click");
    }

    /// <summary>
    /// "list/claim" is the claim below a list, "claim#3" the third one, and "claim*" any whose name begins so.
    /// </summary>
    SceneObject? Find(string[] name) =>
        string.Join(' ', name)
            .Split('/')
            .Aggregate<string, SceneObject?>(_game.Tree.Root, static (around, part) =>
            {
                // Each part is sought below what the part before it found, and one that is missing
                // makes the whole result null. For "claim#3" the count starts at 3 and falls only
                // when a name fits, so the third fit is taken. Without a readable number it is the
                // first.
                string[] parts = part.Split('#');
                int left =
                    parts.Length == 2 && int.TryParse(parts[1], CultureInfo.InvariantCulture, out int number)
                        ? number
                        : 1;
                string wanted = parts[0].TrimEnd('*');
                return around?.FindBelow(
                    child =>
                        (
                            part.Contains('*')
                                ? child.Name.StartsWith(wanted, StringComparison.Ordinal)
                                : child.Name == wanted
                        )
                        && --left == 0,
                    alsoInactive: false
                );
            });

    /// <summary>On the canvas. What lies beside it has less than 0.</summary>
    Vector2 Point(string x, string y) => new(Coordinate(x), Coordinate(y));

    /// <summary>
    /// Number refuses anything below 0, so the sign is taken off first.
    /// </summary>
    float Coordinate(string text) => text.StartsWith('-') ? -Number(text[1..]) : Number(text);

    /// <summary>
    /// Also refuses "NaN", as that is not &gt;= 0.
    /// </summary>
    float Number(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float number) && number >= 0
            ? number
            : throw Mistake($"\"{text}\" is no number");

    /// <summary>
    /// Returns the exception instead of throwing it, so that it can stand in a throw expression
    /// after ?? or in a conditional.
    /// </summary>
    public DemoException Mistake(string what) => new($"{_file}:{_line}: {what}.");
}

/// <summary>A step of a demo can't be done.</summary>
sealed class DemoException(string message) : Exception(message);
