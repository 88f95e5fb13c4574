using Engine;
using OutGame.Auth;

public enum CheatPanelKind
{
    None = 0,
    Open = 1,
}

/// <summary>
/// The developer panel, which takes testers anywhere within seconds. Players can't open it. Play is paused while it is
/// open.
/// </summary>
public sealed class CheatManager : Singleton<CheatManager>, IForgetsAccount
{
    /// <summary>The tools also work while the panel is closed.</summary>
    public required Template screen,
        pages,
        tools;

    /// <summary>What one press may add.</summary>
    public static IReadOnlyList<int> CurrencyGrantSteps { get; } = [1, 10, 100, 1000];

    readonly List<CheatPage> _pages = [];
    SceneObject? _tools;
    CheatScreen? _screen;
    (CheatScreen Screen, PanelPause Pause)? _open;
    Routine? _fromSettings;
    bool _hasLocalHeroes;

    public static bool IsAnyPanelOpen => Instance._open is not null;

    /// <summary>Heroes are won and raised on this device only, and the server isn't asked for them.</summary>
    public static bool HasLocalCharacterCheatOverride => CheatSettings.EnableCheatMenu && Instance._hasLocalHeroes;

    /// <summary>Null until the panel is opened for the first time.</summary>
    internal CaptureMode? Capture { get; private set; }

    internal string Status { get; private set; } = "";

    /// <summary>Called after heroes were changed on this device. Holds until another account plays.</summary>
    public static void MarkLocalCharacterCheatOverride()
    {
        Instance._hasLocalHeroes = true;
        Instance.Game.Scenes.Find<CharacterSelectUIController>(alsoInactive: true)?.RefreshView();
    }

    /// <summary>Called when another account begins to play.</summary>
    public static void ClearAccountScopedCache() => Instance._hasLocalHeroes = false;

    /// <summary>A run is played, and not the camp or the title.</summary>
    public static bool IsRunActiveForCheat() =>
        SaveLoadDataManager.Instance.IsInitialized
        && SaveLoadDataManager.Instance.CurrentStage is not StageType.Camp
        && GameManager.Instance.CurrentState is not GameManager.GameState.Camp;

    /// <summary>Ignores case, and blanks around the search. An empty search finds everything.</summary>
    public static bool CheatSearchMatches(string search, params ReadOnlySpan<string> candidates)
    {
        string wanted = search.Trim();
        foreach (string candidate in candidates)
            if (candidate.Contains(wanted, StringComparison.OrdinalIgnoreCase))
                return true;
        return wanted.Length == 0;
    }

    /// <summary>Says at the foot of the panel what the last cheat did.</summary>
    public static void SetMetaCheatStatus(string? message)
    {
        Instance.Status = message ?? "";
        Log.Info($"[Cheat] {message}");
    }

    public CheatPage PageOf(CheatCategory category) =>
        _pages.Find(page => page.Category == category)
        ?? throw new InvalidOperationException($"The developer panel has no page for {category}.");

    /// <summary>Opens the panel. On a phone, which has no room for both, the list is shown before any page.</summary>
    public void OpenCheatHub()
    {
        SetActivePanel(CheatPanelKind.Open);
        _screen?.ShowList();
    }

    public void OpenCheatHubFromSettings(SettingsPopupUI? settings)
    {
        if (
            settings is not null
            && CheatSettings.EnableCheatMenu
            && IsActive
            && _fromSettings is null or { HasEnded: true }
        )
            _fromSettings = Run(WayFromSettings.Co_Go(this, settings));
    }

    public void SetActivePanel(CheatPanelKind next)
    {
        if (next == CheatPanelKind.None)
            Close();
        else if (_open is null)
            Open(_screen?.Category ?? default);
    }

    /// <summary>Shows that page, and opens the panel if it is closed.</summary>
    public void SetActiveCategory(CheatCategory next)
    {
        if (_open is { } open)
            open.Screen.Choose(next);
        else
            Open(next);
    }

    /// <summary>
    /// Called when popups want to pause play or let it go on. Behind the open panel it stays paused, and they are asked
    /// again when the panel closes.
    /// </summary>
    /// <returns>False when the panel is closed.</returns>
    internal bool TryPutOffPause()
    {
        _open?.Pause.PutOff();
        return _open is not null;
    }

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        ReleaseChannelContext.OnChannelChanged += LookWhoPlays;
        LookWhoPlays();
    }

    protected override void Disabled() => Close();

    protected override void Destroyed()
    {
        ReleaseChannelContext.OnChannelChanged -= LookWhoPlays;
        base.Destroyed();
    }

    /// <summary>The popup that held the game went with its scene.</summary>
    protected override void SceneLeft()
    {
        _open?.Pause.Forget();
        Close();
    }

    void LookWhoPlays()
    {
        bool isDeveloper = CheatSettings.EnableCheatMenu;
        if (isDeveloper)
            _tools ??= tools.Copy(Object);
        if (_tools is not null)
            _tools.IsOn = isDeveloper;
        // Somebody who is no longer a developer loses his invincible hero, too.
        if (HeroCheats.Hero is { } hero)
            HeroCheats.ApplyTo(hero);
        if (!isDeveloper)
            Close();
    }

    void Open(CheatCategory category)
    {
        if (!CheatSettings.EnableCheatMenu || Capture is { IsCaptureUiHidden: true })
            return;
        if (_screen is null)
        {
            SceneObject made = pages.Copy(Object);
            made.GetAllInChildren(_pages);
            Capture = made.Need<CaptureMode>();
            _screen = screen.Copy(Object).Need<CheatScreen>();
        }
        _open = (_screen, new PanelPause(this, _screen.Hear));
        _screen.Object.IsOn = true;
        _screen.Choose(category);
    }

    void Close()
    {
        if (_open is not { } open)
            return;
        _open = null;
        open.Screen.Object.IsOn = false;
        open.Pause.End();
    }
}
