using System.Reflection;
using Engine;

/// <summary>
/// Looks at a game while somebody plays it, and reports what must never be. What must always hold, each
/// <see cref="RuleAttribute"/> in this folder says.
/// </summary>
sealed class Watch
{
    const int StepsBetweenLooks = Clock.StepsPerSecond / 2;

    static readonly CanvasFit[] _windows = [new(1080, 1920), new(1280, 720), new(360, 800), new(1920, 1080)];

    readonly record struct Rule(object Owner, MethodInfo Method, RuleAttribute Says)
    {
        public Type Kind => Method.GetParameters()[0].ParameterType;
    }

    readonly GameDriver _driver;
    readonly Findings _wrong;
    readonly Func<string> _where;
    readonly Rule[] _rules;
    readonly Dictionary<Type, Rule[]> _rulesOf = [];
    readonly List<Component> _seen = [];
    readonly HashSet<string> _told = [];

    /// <summary>Since when each rule is broken, by which component.</summary>
    Dictionary<(Rule, Component), double> _broken = [];

    Watch(GameDriver driver, Findings wrong, Func<string> where)
    {
        (_driver, _wrong, _where) = (driver, wrong, where);
        _rules =
        [
            .. typeof(Watch)
                .Assembly.GetTypes()
                .Select(type => (Type: type, Rules: type.GetMethods().Where(IsRule).ToArray()))
                .Where(one => one.Rules.Length > 0)
                .SelectMany(one =>
                {
                    object owner = Activator.CreateInstance(one.Type)!; // Only a Nullable makes null.
                    return one.Rules.Select(rule => new Rule(owner, rule, rule.GetCustomAttribute<RuleAttribute>()));
                }),
        ];

        static bool IsRule(MethodInfo method) => method.IsDefined(typeof(RuleAttribute));
    }

    /// <summary>Looks at the game from now on, as long as it lasts.</summary>
    /// <param name="where">What is played, and how to play it again.</param>
    public static void Over(GameDriver driver, Findings wrong, Func<string> where)
    {
        var watch = new Watch(driver, wrong, where);
        driver.Game.StepBegins += () =>
        {
            if (driver.Game.Clock.Step % StepsBetweenLooks == 0)
                watch.Look();
        };
    }

    /// <summary>Gives the player another language and another window for each number.</summary>
    public static void Vary(GameDriver driver, int number)
    {
        Texts texts = Game.Of<Texts>();
        texts.Language = texts.Languages[number % texts.Languages.Count];
        CanvasFit fit = _windows[number % _windows.Length];
        ((TestSurface)Game.Of<ISurface>()).Fit = fit;
        driver.Game.Screens.Window = fit.Window;
    }

    void Look()
    {
        if (
            TransitionCanvasManager.InstanceOrNone is not { } covers
            || covers.IsCovered && !covers.IsResultPanelVisible()
        )
            return;
        _driver.Game.Screens.Layout();
        _driver.Game.Tree.Root.GetAllInChildren(_seen);
        Dictionary<(Rule, Component), double> broken = [];
        double now = _driver.Game.Clock.RealTime;
        foreach (Component one in _seen)
        foreach (Rule rule in RulesOf(one.GetType()))
        {
            if (
                !one.IsActive
                || rule.Method.Invoke(rule.Owner, BindingFlags.DoNotWrapExceptions, null, [one], null)
                    is not string instead
            )
                continue;
            double since = broken[(rule, one)] = _broken.GetValueOrDefault((rule, one), now);
            if (now - since >= rule.Says.Seconds && _told.Add($"{rule.Says.Sentence} {one.Object.Name}"))
                _wrong.Add($"Not so: {rule.Says.Sentence}. {instead} ({Place(one)}, {_where()})");
        }
        _broken = broken;
        _seen.Clear();
    }

    Rule[] RulesOf(Type kind) =>
        _rulesOf.TryGetValue(kind, out Rule[]? known)
            ? known
            : _rulesOf[kind] = [.. _rules.Where(rule => rule.Kind.IsAssignableFrom(kind))];

    string Place(Component one)
    {
        Area window = _driver.Game.Screens.Window;
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        return $"{one.Object.Parent?.Name}/{one.Object.Name}, {save.CurrentStage} {save.CurrentFloorInStage + 1} in "
            + $"{GameManager.Instance.CurrentRoom?.roomData.PrefabName} after {_driver.Game.Clock.RealTime:0} s, "
            + $"popup {UIManager.Instance.CurrentOpenPopup?.Object.Name}, {Game.Of<Texts>().Language} in "
            + $"{window.Size.X:0} x {window.Size.Y:0}";
    }
}
