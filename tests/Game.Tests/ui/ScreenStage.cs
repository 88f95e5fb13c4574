using System.Numerics;
using System.Reflection;
using Engine;
using OutGame.Auth;

/// <summary>One screen alone, on a canvas with notches, and what can be seen wrong with it.</summary>
sealed class ScreenStage : IDisposable
{
    /// <summary>How long the parts of a screen take to come in.</summary>
    const float SettleSeconds = 0.6f;

    /// <summary>How far anything moves by itself while its screen is open.</summary>
    const float Sway = 80;

    /// <summary>The error of a size that went through several scales, in pixels.</summary>
    const float Rounding = 0.001f;

    static readonly Edges _notches = new(16, 100, 16, 64);

    // A small scene, into which the screen itself comes afterwards.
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

    /// <summary>Judges the texts of the screen as it opens, and then with each of its hidden parts.</summary>
    public void Judge(string language, List<string> mistakes)
    {
        Game.Of<Texts>().Language = language;
        Open();
        LookBetweenNotches($"{_name} ({language})", mistakes);
        ShowHidden(
            static part => part.GetInChildren<Text>(alsoInactive: true) is not null,
            part => LookBetweenNotches($"{_name}, {part.Name} ({language})", mistakes)
        );
    }

    /// <summary>
    /// Finds buttons that nobody hears, also in hidden parts. Some are heard only once the screen is told something;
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
        var found = new List<string>();
        Area window = fit.Window;
        float pixelsPerUnit = fit.PixelsPerUnit;
        Show(fit);
        Open();
        LookAtTexts();
        LookAtButtons(window, found);
        ShowHidden(static part => part.GetInChildren<Text>(alsoInactive: true) is not null, _ => LookAtTexts());
        mistakes.UnionWith(
            found.Select(what =>
                $"{window.Size.X * pixelsPerUnit:0} x {window.Size.Y * pixelsPerUnit:0} {_name}: {what}"
            )
        );

        void LookAtTexts() => this.LookAtTexts(window, pixelsPerUnit, leastPixels, found);
    }

    /// <summary>Finds parts that stand elsewhere when the window has changed while the screen was open.</summary>
    public IEnumerable<string> FindLeftBehind(CanvasFit from, CanvasFit to)
    {
        // The first opening can look unlike those after it.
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

    /// <summary>Finds images that reach a side of a wide window, but not the same side of a still wider one.</summary>
    public IEnumerable<string> FindEnds(CanvasFit wide, CanvasFit wider)
    {
        Show(wide);
        Open();
        _driver.Run(SettleSeconds);
        List<Image> before = FindImages(),
            left = before.FindAll(image =>
                AreaOf(image) is var area && area.Least.X <= wide.Window.Least.X && area.Most.X > wide.Window.Least.X
            ),
            right = before.FindAll(image =>
                AreaOf(image) is var area && area.Most.X >= wide.Window.Most.X && area.Least.X < wide.Window.Most.X
            );
        Show(wider);
        _driver.Run(SettleSeconds);
        List<Image> all = FindImages();
        foreach (Image image in all)
        {
            Area area = AreaOf(image);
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

            // Another piece of the same picture may lie beside this one.
            bool GoesOn(float side) =>
                all.Exists(next =>
                    next != image
                    && next.picture == image.picture
                    && AreaOf(next) is var piece
                    && piece.Least.X <= side + 1
                    && piece.Most.X >= side - 1
                );
        }
        Close();

        static Area AreaOf(Image image) => image.Object.Get<Box>().AreaOnCanvas;
    }

    /// <summary>Chooses the language in which the texts of the screen are longest.</summary>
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

    /// <summary>Counts the objects in the tree, and the listeners of all that lives in the game.</summary>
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
        return (objects, alive.Concat(components).Distinct().Sum(Listeners.Of));
    }

    public void Dispose() => _driver.Dispose();

    void LookBetweenNotches(string where, List<string> mistakes)
    {
        var all = new List<Text>();
        _canvas.GetAllInChildren(all);
        foreach (Text text in all)
            if (text.Value == "")
                text.Value = LongestTexts.For(text);
        List<(Text? Text, Area Area)> seen = SeenParts.Below(_canvas);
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
            if (!SeenParts.Holds(safe, own))
                mistakes.Add($"{where}: \"{text.Value}\" lies below a notch");
        }
        foreach (string overlap in SeenParts.FindOverlaps(seen))
            mistakes.Add($"{where}: {overlap}");
    }

    void LookAtTexts(Area window, float pixelsPerUnit, float leastPixels, List<string> mistakes)
    {
        List<(Text? Text, Area Area)> shown = SeenParts.Below(_canvas);
        foreach ((Text? one, Area ink) in shown)
        {
            if (one is not { Value.Length: > 0 } text || text.Object.Get<Box>() is not { } box)
                continue;
            if (text.LetterSize * pixelsPerUnit < leastPixels - Rounding)
                Tell($"has {text.LetterSize * pixelsPerUnit:0.0} pixels in {box.Size}");
            Vector2 needed = text.SizeIn(box.Size);
            if (
                text.IsShortened && text.style is not { look.shortens: true }
                || needed.X > box.Size.X + 1
                || needed.Y - SeenParts.Air(text, box) > box.Size.Y + 1
            )
                Tell($"needs {needed} and has {box.Size}");
            if (!SeenParts.Holds(window, ink))
                Tell($"lies outside, from {ink.Least} to {ink.Most}");

            void Tell(string what) => mistakes.Add($"\"{text.Value}\" ({Game.Of<Texts>().Language}) {what}");
        }
        mistakes.AddRange(SeenParts.FindOverlaps(shown));
    }

    void LookAtButtons(Area window, List<string> mistakes)
    {
        var buttons = new List<Button>();
        _canvas.GetAllInChildren(buttons);
        foreach (Button button in buttons)
        {
            if (
                button.Object.Get<Box>() is not { Size: { X: > 0, Y: > 0 } } box
                || box.AreaOnCanvas is var area && (CoversAll(area) || !SeenParts.IsInside(button.Object, area))
            )
                continue;
            if (!SeenParts.Holds(window, area))
                mistakes.Add($"the button {button.Object.Name} lies outside, from {area.Least} to {area.Most}");
            // Buttons that code places only later still lie in one heap.
            if (
                _driver.Game.Screens.Under(area.Middle)?.GetInParents<Button>() is { } other
                && other != button
                && other.Object.Get<Box>()?.AreaOnCanvas is { } above
                && !CoversAll(above)
                && Vector2.Distance(above.Middle, area.Middle) > 1
            )
                mistakes.Add($"the button {button.Object.Name} lies under {other.Object.Name}");
        }

        // Such a button is pressed by a tap anywhere.
        static bool CoversAll(in Area area) => area.Size.X >= CanvasFit.Width && area.Size.Y >= CanvasFit.Height;
    }

    /// <summary>Finds large images that have visible sides. A glow has none.</summary>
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

    /// <summary>Shows one hidden part after the other, together with all that it lies in.</summary>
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
            ShowOneOfEach();
            _driver.Step();
            look(part);
            foreach (SceneObject one in lit)
                one.IsOn = false;
        }
    }

    /// <summary>Hides what the game never shows together with a part that is seen now.</summary>
    void ShowOneOfEach()
    {
        if (Screen.GetInChildren<HudPanels>() is { } panels)
            panels.battlePanelRoot.Object.IsOn = !panels.campPanelRoot.Object.IsOn;
        if (Screen.Get<AccountManagePopupController>() is { } account)
            account.mainView.Object.IsOn = !account.providerView.Object.IsOn;
        if (Screen.Get<StoneUI>() is { } stones)
            stones.hintText.Object.IsOn = !stones.inHand.nameText.IsActive;
        if (Screen.Get<WeeklyPiecePopup>() is { } week)
            week.hint.Object.IsOn = !week.about.Object.IsOn;
        if (Screen.GetInChildren<RunStake>() is { } stake)
            stake.twice.Object.IsOn = !stake.requireX2Text.Object.IsOn && !stake.requireX4Text.Object.IsOn;
        var bonuses = new List<RaidBonusRow>();
        Screen.GetAllInChildren(bonuses);
        foreach (RaidBonusRow bonus in bonuses)
            bonus.claim.Object.IsOn = bonus.notEligible?.Object.IsOn != true;
    }

    static void Collect(SceneObject at, List<SceneObject> hidden)
    {
        foreach (SceneObject child in at.Children)
        {
            if (!child.IsOn)
                hidden.Add(child);
            Collect(child, hidden);
        }
    }
}
