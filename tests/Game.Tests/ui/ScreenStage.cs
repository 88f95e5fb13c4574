using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using System.Text.Json.Nodes;
using Engine;
using OutGame.Auth;

/// <summary>One screen alone, on a canvas with notches, and what can be seen wrong with it.</summary>
sealed class ScreenStage : IDisposable
{
    const string LargestNumber = "2,147,483,647",
        LargestScore = "+9,223,372,036,854,775,807";

    /// <summary>Until what comes in has come.</summary>
    const float SettleSeconds = 0.6f;

    /// <summary>As far as anything moves by itself while its screen is open.</summary>
    const float Sway = 80;

    /// <summary>Of a size that went through several scales, in pixels.</summary>
    const float Rounding = 0.001f;

    static readonly Edges _notches = new(16, 100, 16, 64);

    /// <summary>What the server's pages and the program itself say is on none of its screens.</summary>
    static readonly string[] _elsewhere = ["page.", "program."];
    static readonly string[] _stylesOfNumbers = ["count", "number", "damage"];
    static readonly ConcurrentDictionary<(string Language, string? Style), string> _longest = [];

    /// <summary>They stay Korean and English.</summary>
    static readonly Lazy<HashSet<string>> _forDevelopers = new(static () =>
        [
            .. Directory
                .GetFiles(Path.Combine(GameDriver.SharedContent.Folder, "texts", "developers"))
                .SelectMany(file => JsonNode.Parse(File.ReadAllText(file)).AsObject().Select(text => text.Key)),
        ]
    );

    /// <summary>How the texts that files name are written there.</summary>
    static readonly Lazy<ILookup<string, string?>> _stylesByKey = new(static () =>
        GameDriver
            .SharedContent.All<Template>()
            .SelectMany(template =>
            {
                var texts = new List<Text>();
                template.Make().Object.GetAllInChildren(texts, alsoInactive: true);
                return texts;
            })
            .Where(text => text.text is not null)
            .ToLookup(text => text.text.Name, text => text.style?.Name)
    );

    // Something small: the screen itself comes afterwards.
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly string _name;
    readonly SceneObject _canvas;

    public ScreenStage(string name)
    {
        _name = name;
        _driver.Game.Screens.SafeArea = _notches;
        SceneObject made = _driver.Content.Get<Template>(name).Make().Object;
        _canvas = new SceneObject("Canvas");
        _canvas.Add(new Box { fill = new(0, 0, 0, 0) });
        _canvas.Add(new Canvas());
        // What keeps clear of notches by itself lies in the whole window, and popups as their hub holds them.
        if (made.Get<SafeAreaFitter>() is not null)
            _canvas.Add(new WindowFitter());
        if (made.Get<PopupUI>() is not null)
            _canvas.Add(new SafeAreaFitter());
        made.SetParent(_canvas);
        Screen = made;
        _driver.Step();
    }

    public SceneObject Screen { get; }

    public static IReadOnlyList<string> Languages
    {
        get
        {
            using GameDriver driver = GameDriver.Start("dim");
            return Game.Of<Texts>().Languages;
        }
    }

    public void Open()
    {
        if (Screen.Get<PopupUI>() is { } popup)
            popup.Open();
        else
            Screen.IsOn = true;
        _driver.Run(Screen.Get<PopupUI>() is null ? 0.04f : 0.4f);
    }

    public void Close()
    {
        if (Screen.Get<PopupUI>() is { } popup)
            popup.Close();
        else
            Screen.IsOn = false;
        _driver.Run(Screen.Get<PopupUI>() is null ? 0.04f : 0.3f);
    }

    /// <summary>As it opens, and then with each of its hidden parts.</summary>
    public void Judge(string language, List<string> mistakes)
    {
        Game.Of<Texts>().Language = language;
        Open();
        Look($"{_name} ({language})", mistakes);
        ShowHidden(
            static part => part.GetInChildren<Text>(alsoInactive: true) is not null,
            part => Look($"{_name}, {part.Name} ({language})", mistakes)
        );
    }

    /// <summary>
    /// Buttons that nobody listens to, also in its hidden parts. Some are heard only once the screen is told something;
    /// those are known to one of its classes.
    /// </summary>
    public IEnumerable<string> FindDeadButtons()
    {
        // A part of other screens is judged there.
        if (Screen.Get<PopupUI>() is null && Screen.Get<Canvas>() is null)
            return [];
        Open();
        var dead = new SortedSet<string>(StringComparer.Ordinal);
        Collect();
        ShowHidden(static _ => true, _ => Collect());
        return dead;

        void Collect()
        {
            var all = new List<Component>();
            Screen.GetAllInChildren(all, alsoInactive: true);
            foreach (Button button in all.OfType<Button>().Where(one => one.IsActive))
                if (
                    !IsHeard(button, "Clicked")
                    && !IsHeard(button, "Authored")
                    && !IsHeard(button, "Held")
                    && !all.Exists(one => one.Object != button.Object && Knows(one, button.Object))
                )
                    dead.Add($"{_name}: {button.Object.Name}");
        }

        static bool Knows(Component one, SceneObject button) =>
            one.GetType()
                .GetFields(BindingFlags.Instance | BindingFlags.Public)
                .Select(field => field.GetValue(one))
                .Any(value =>
                    value is Touchable or PayButton && ((Component)value).Object == button
                    || value is System.Collections.IEnumerable several
                        && several.OfType<Component>().Any(part => part.Object == button)
                );

        static bool IsHeard(Button button, string told) =>
            typeof(Button).GetField(told, BindingFlags.Instance | BindingFlags.NonPublic).GetValue(button) is not null;
    }

    /// <summary>
    /// What can't be read, seen or pressed in such a window, in the language that needs most room here.
    /// </summary>
    public void Judge(in CanvasFit fit, float leastPixels, ISet<string> mistakes)
    {
        string window = $"{fit.Window.Size.X * fit.PixelsPerUnit:0} x {fit.Window.Size.Y * fit.PixelsPerUnit:0}";
        Area seen = fit.Window;
        float pixelsPerUnit = fit.PixelsPerUnit;
        Show(fit);
        Open();
        LookAtTexts();
        LookAtButtons();
        ShowHidden(static part => part.GetInChildren<Text>(alsoInactive: true) is not null, _ => LookAtTexts());

        void LookAtTexts()
        {
            List<(Text? Text, Area Area)> shown = FindSeen();
            foreach ((Text? one, Area ink) in shown)
            {
                if (one is not { Value.Length: > 0 } text || text.Object.Get<Box>() is not { } box)
                    continue;
                if (text.LetterSize * pixelsPerUnit < leastPixels - Rounding)
                    Tell(text, $"has {text.LetterSize * pixelsPerUnit:0.0} pixels in {box.Size}");
                Vector2 needed = text.SizeIn(box.Size);
                if (
                    text.IsShortened && text.style is not { look.shortens: true }
                    || needed.X > box.Size.X + 1
                    || needed.Y - Air(text, box) > box.Size.Y + 1
                )
                    Tell(text, $"needs {needed} and has {box.Size}");
                if (!Holds(seen, ink))
                    Tell(text, $"lies outside, from {ink.Least} to {ink.Most}");
            }
            foreach (string overlap in FindOverlaps(shown))
                mistakes.Add($"{window} {_name}: {overlap}");
        }

        void LookAtButtons()
        {
            var buttons = new List<Button>();
            _canvas.GetAllInChildren(buttons);
            foreach (Button button in buttons)
            {
                if (
                    button.Object.Get<Box>() is not { Size: { X: > 0, Y: > 0 } } box
                    || box.AreaOnCanvas is var area && (CoversAll(area) || !IsInside(button.Object, area))
                )
                    continue;
                if (!Holds(seen, area))
                    mistakes.Add(
                        $"{window} {_name}: the button {button.Object.Name} lies outside, from {area.Least} to "
                            + $"{area.Most}"
                    );
                // What code places only later still lies in one heap.
                if (
                    _driver.Game.Screens.Under(area.Middle)?.GetInParents<Button>() is { } other
                    && other != button
                    && other.Object.Get<Box>()?.AreaOnCanvas is { } above
                    && !CoversAll(above)
                    && Vector2.Distance(above.Middle, area.Middle) > 1
                )
                    mistakes.Add($"{window} {_name}: the button {button.Object.Name} lies under {other.Object.Name}");
            }
        }

        // Taken by a tap anywhere.
        bool CoversAll(in Area area) => area.Size.X >= CanvasFit.Width && area.Size.Y >= CanvasFit.Height;

        void Tell(Text text, string what) =>
            mistakes.Add($"{window} {_name}: \"{text.Value}\" ({Game.Of<Texts>().Language}) {what}");
    }

    /// <summary>What stands elsewhere when the window became like that with the screen open, and not before.</summary>
    public IEnumerable<string> FindLeftBehind(CanvasFit from, CanvasFit to)
    {
        // The first opening can be another one than those after it.
        Open();
        Close();
        Dictionary<SceneObject, Area> opened = FindPlaces(to, to),
            followed = FindPlaces(from, to);
        foreach ((SceneObject thing, Area place) in opened)
            if (
                followed.TryGetValue(thing, out Area now)
                && (Vector2.Distance(now.Least, place.Least) > Sway || Vector2.Distance(now.Most, place.Most) > Sway)
            )
                yield return $"{_name}: {thing} lies from {now.Least} to {now.Most} instead of {place.Least} to "
                    + $"{place.Most}";
    }

    /// <summary>What reaches over a side of a wide window, and ends before that of a still wider one.</summary>
    public IEnumerable<string> FindEnds(CanvasFit wide, CanvasFit wider)
    {
        Show(wide);
        Open();
        _driver.Run(SettleSeconds);
        List<Image> left = [],
            right = [];
        foreach (Image image in FindImages())
        {
            if (
                image.Object.Get<Box>().AreaOnCanvas is var area
                && area.Least.X <= wide.Window.Least.X
                && area.Most.X > wide.Window.Least.X
            )
                left.Add(image);
            if (area.Most.X >= wide.Window.Most.X && area.Least.X < wide.Window.Most.X)
                right.Add(image);
        }
        Show(wider);
        _driver.Run(SettleSeconds);
        List<Image> all = FindImages();
        foreach (Image image in all)
        {
            Area area = image.Object.Get<Box>().AreaOnCanvas;
            if (
                image.goesOn != Onward.Left
                && left.Contains(image)
                && area.Least.X > wider.Window.Least.X + 1
                && !GoesOn(area.Least.X)
            )
                yield return $"{_name}: {image.Object} ends on the left at {area.Least.X}";
            if (
                image.goesOn != Onward.Right
                && right.Contains(image)
                && area.Most.X < wider.Window.Most.X - 1
                && !GoesOn(area.Most.X)
            )
                yield return $"{_name}: {image.Object} ends on the right at {area.Most.X}";

            // Beside it lies another piece of the same.
            bool GoesOn(float side) =>
                all.Exists(next =>
                    next != image
                    && next.picture == image.picture
                    && next.Object.Get<Box>().AreaOnCanvas is var piece
                    && piece.Least.X <= side + 1
                    && piece.Most.X >= side - 1
                );
        }
        Close();
    }

    /// <summary>Large ones with sides: a glow has none.</summary>
    List<Image> FindImages()
    {
        const float LeastWidth = 400;
        _driver.Game.Screens.Layout();
        var images = new List<Image>();
        Screen.GetAllInChildren(images);
        return
        [
            .. images.Where(static image =>
                image.IsActive
                && image.tint.A > 0.1f
                && image.picture?.Name is not ("ui/light" or "ui/rays")
                && image.Object.Get<Box>()?.AreaOnCanvas.Size is { X: > LeastWidth, Y: > 0 }
            ),
        ];
    }

    Dictionary<SceneObject, Area> FindPlaces(in CanvasFit before, in CanvasFit after)
    {
        Show(before);
        Open();
        _driver.Run(SettleSeconds);
        Show(after);
        _driver.Run(SettleSeconds);
        _driver.Game.Screens.Layout();
        var boxes = new List<Box>();
        Screen.GetAllInChildren(boxes);
        var places = boxes
            .Where(static box => box.Object.GetInParents<Turning>() is null)
            .ToDictionary(static box => box.Object, static box => box.AreaOnCanvas);
        Close();
        return places;
    }

    void Show(in CanvasFit fit)
    {
        ((TestSurface)Game.Of<ISurface>()).Fit = fit;
        (_driver.Game.Screens.Window, _driver.Game.Screens.SafeArea) = (fit.Window, default);
    }

    /// <summary>The one in which its texts are longest.</summary>
    public void SpeakLongest()
    {
        var all = new List<Text>();
        Screen.GetAllInChildren(all, alsoInactive: true);
        Texts texts = Game.Of<Texts>();
        texts.Language = texts.Languages.MaxBy(language =>
        {
            texts.Language = language;
            return all.Sum(static text => text.Preferred(float.PositiveInfinity).X);
        });
    }

    void ShowHidden(Func<SceneObject, bool> isOfInterest, Action<SceneObject> look)
    {
        var hidden = new List<SceneObject>();
        Collect(Screen, hidden);
        foreach (SceneObject part in hidden.Where(isOfInterest))
        {
            var lit = new List<SceneObject>();
            for (SceneObject? at = part; at is not null && at != _canvas; at = at.Parent)
                if (!at.IsOn)
                    lit.Add(at);
            foreach (SceneObject one in lit)
                one.IsOn = true;
            // Never both.
            if (Screen.GetInChildren<HudPanels>() is { } panels)
                panels.battlePanelRoot.Object.IsOn = !panels.campPanelRoot.Object.IsOn;
            if (Screen.Get<AccountManagePopupController>() is { } account)
                account.mainView.Object.IsOn = !account.providerView.Object.IsOn;
            if (Screen.Get<StoneUI>() is { } stones)
                stones.hintText.Object.IsOn = !stones.inHand.nameText.IsActive;
            var bonuses = new List<RaidBonusRow>();
            Screen.GetAllInChildren(bonuses);
            foreach (RaidBonusRow bonus in bonuses)
                bonus.claim.Object.IsOn = bonus.notEligible?.Object.IsOn != true;
            _driver.Step();
            look(part);
            foreach (SceneObject one in lit)
                one.IsOn = false;
        }
    }

    /// <summary>Objects in the tree, and those who listen to anything that lives in the game.</summary>
    public (int Objects, int Listeners) CountAll()
    {
        Game game = _driver.Game;
        var alive = new List<object> { game, game.Application, game.Screens };
        // The game keeps its parts to itself.
        var parts =
            (Dictionary<Type, object>)
                typeof(Game).GetField("_parts", BindingFlags.Instance | BindingFlags.NonPublic).GetValue(game);
        alive.AddRange(parts.Values);
        var components = new List<Component>();
        game.Tree.Root.GetAllInChildren(components, alsoInactive: true);
        int objects = components.Select(one => one.Object).Distinct().Count();
        return (objects, alive.Concat(components).Distinct().Sum(Listeners));

        static int Listeners(object thing)
        {
            int count = 0;
            for (Type? type = thing.GetType(); type is not null && type != typeof(object); type = type.BaseType)
                foreach (
                    FieldInfo field in type.GetFields(
                        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
                    )
                )
                    if (field.FieldType.IsAssignableTo(typeof(Delegate)) && field.GetValue(thing) is Delegate told)
                        count += told.GetInvocationList().Length;
            return count;
        }
    }

    public void Dispose() => _driver.Dispose();

    static void Collect(SceneObject at, List<SceneObject> hidden)
    {
        foreach (SceneObject child in at.Children)
        {
            if (!child.IsOn)
                hidden.Add(child);
            Collect(child, hidden);
        }
    }

    void Look(string where, List<string> mistakes)
    {
        var all = new List<Text>();
        _canvas.GetAllInChildren(all);
        foreach (Text text in all)
            if (text.Value == "")
                text.Value = Longest(text);
        List<(Text? Text, Area Area)> seen = FindSeen();
        Area safe = new Area(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height)).Shrink(_notches);
        foreach ((Text? one, Area own) in seen)
        {
            if (one is not { } text)
                continue;
            Vector2 room = text.Object.Get<Box>().Size,
                needed = text.SizeIn(room);
            // Lines of a list may end with dots.
            if (
                text.IsShortened && text.style is not { look.shortens: true }
                || needed.X > room.X + 1
                || needed.Y > room.Y + 1
            )
                mistakes.Add($"{where}: \"{text.Value}\" needs {needed} and has {room}");
            if (text.BreaksWord)
                mistakes.Add($"{where}: \"{text.Value}\" breaks inside a word");
            if (!Holds(safe, own))
                mistakes.Add($"{where}: \"{text.Value}\" lies below a notch");
        }
        foreach (string overlap in FindOverlaps(seen))
            mistakes.Add($"{where}: {overlap}");
    }

    /// <summary>Texts where their letters are, and images, from back to front.</summary>
    List<(Text? Text, Area Area)> FindSeen()
    {
        _driver.Game.Screens.Layout();
        var seen = new List<(Text? Text, Area Area)>();
        foreach (Canvas canvas in _driver.Game.Screens.Canvases)
            if (canvas.Object.IsIn(_canvas))
                Walk(canvas.Object, canvas, seen);
        return seen;
    }

    /// <summary>What an image hides can't be overlapped.</summary>
    static IEnumerable<string> FindOverlaps(List<(Text? Text, Area Area)> seen)
    {
        for (int i = 0; i < seen.Count; i++)
        for (int k = i + 1; k < seen.Count && seen[i].Text is not null; k++)
        {
            if (
                seen[k].Text is not { } other
                || seen[i].Area.Cut(seen[k].Area) is not { Size: { X: > 1, Y: > 1 } } both
            )
                continue;
            if (!seen[i..k].Exists(between => between.Text is null && Holds(between.Area, both)))
                yield return $"\"{seen[i].Text.Value}\" and \"{other.Value}\" overlap";
        }
    }

    /// <summary>Above a first line and below a last one: letters that had to grow may use it.</summary>
    static float Air(Text text, Box box) =>
        text.LetterSize
        * box.Size.Y
        / box.AreaOnCanvas.Size.Y
        * ((text.style?.look ?? new TextLook()).lineHeight - 0.9f);

    static bool Holds(Area around, Area inner) => Vector2.Distance(around.Cut(inner).Size, inner.Size) < 1;

    static void Walk(SceneObject at, Canvas canvas, List<(Text?, Area)> seen)
    {
        if (!at.IsActive || at.Get<Canvas>() is { } other && other != canvas)
            return;
        if (at.Get<Box>() is { Size: { X: > 0, Y: > 0 } } box && at.ToWorld.GetDeterminant() > 0)
        {
            Area area = box.AreaOnCanvas;
            if (at.Get<Image>() is { tint.A: > 0.5f })
                seen.Add((null, area));
            if (at.Get<Text>() is { IsActive: true } text && IsInside(at, area))
            {
                TextLook look = text.style?.look ?? new TextLook();
                // Between two lines there is air that may lie over anything.
                Vector2 ink = text.SizeIn(box.Size) - new Vector2(0, Air(text, box));
                ink *= area.Size / box.Size;
                seen.Add((text, new(area.Least + (area.Size - ink) * (text.align ?? look.align).Anchor, ink)));
            }
        }
        foreach (SceneObject child in at.Children)
            Walk(child, canvas, seen);
    }

    /// <summary>Not scrolled away.</summary>
    static bool IsInside(SceneObject at, Area area) =>
        at.GetInParents<Mask>()?.Object.Get<Box>() is not { } mask || Holds(mask.AreaOnCanvas, area);

    /// <summary>The most that code could write there.</summary>
    string Longest(Text text)
    {
        string? style = text.style?.Name;
        if (style is "figure" or "headline")
            return LargestScore;
        if (_stylesOfNumbers.Contains(style))
            return LargestNumber;
        Texts texts = Game.Of<Texts>();
        return _longest.GetOrAdd((texts.Language, style), _ => Longest(text.style, texts));
    }

    static string Longest(TextStyle? style, Texts texts)
    {
        ILookup<string, string?> styles = _stylesByKey.Value;
        // What wraps can be any message that has no place of its own; a title or a button is as long as the longest one
        // that a file names.
        IEnumerable<string> known =
            style?.look.wraps != false
                ? GameDriver
                    .SharedContent.All<TextRecord>()
                    .Select(record => record.Name)
                    .Where(key =>
                        !_elsewhere.Any(key.StartsWith) && (!styles.Contains(key) || styles[key].Contains(style?.Name))
                    )
                : styles.Where(key => key.Contains(style?.Name)).Select(key => key.Key);
        if (texts.Language is not (Texts.Korean or Texts.English))
            known = known.Except(_forDevelopers.Value);
        return known.Select(texts.Get).MaxBy(one => one.Length) ?? "";
    }
}
