using Audio.SFX;
using Engine;

/// <summary>
/// The window of a mode in the list of special modes: a picture, how far the player came there, and the keys for it. A
/// tap opens the mode's entry popup.
/// </summary>
public class EventModeBannerUI : Component
{
    public GameModeType mode;

    /// <summary>The list leaves out a mode that isn't enabled.</summary>
    public bool isEnabled = true;

    public required Template view;
    public required Button button;
    public required Text titleText;

    /// <summary>
    /// How far the player came, or what opens the mode. Puzzles have nothing to show here once they are open.
    /// </summary>
    public required ModeState state;

    public SpecialDungeonRewardBoostBadgeUI? boost;

    /// <summary>Null for the challenge and for puzzles, which are free.</summary>
    public KeyTag? price;

    ModeScene Scene => field ??= ModeScene.In(Object, view);

    SpecialMode Opened => SpecialMode.Of(mode) ?? throw new InvalidOperationException($"{mode} is no special mode.");

    public bool IsEnabled => isEnabled;
    public GameModeType Mode => mode;

    /// <summary>The stage that opens the mode. It stands in the mode's content.</summary>
    public int unlockRequireStage => ModeUnlocks.StageFor(mode);

    public bool IsCurrentlyUnlocked() => Opened.IsOpen;

    public virtual void Setup()
    {
        Show();
        if (IsCurrentlyUnlocked())
            ReadProgress().Watch("reading how far the player came in a mode");
    }

    void Show()
    {
        bool isOpen = IsCurrentlyUnlocked();
        state.Show(isOpen, () => isOpen ? Opened.BestLine : ModeUnlocks.Condition(mode));
        state.Object.IsOn = !isOpen || state.best is not null;
        button.isPressable = isOpen;
        bool canEnter = EventModeData.HasRemainingEntryForMode(mode);
        ShowScene(isOpen, canEnter);
        price?.Show(mode, isOpen, canEnter);
    }

    async Task ReadProgress()
    {
        await Opened.ReadProgress();
        if (IsAlive)
            Show();
    }

    protected virtual void OnClicked()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupUI popup = Opened.EntryPopup;
        if (popup is EventModeConfirmPopupUI entry)
        {
            entry.ComeFrom(Object, view, titleText);
            entry.Open(mode);
        }
        else
            popup.Open();
    }

    protected override void Created()
    {
        boost?.mode = mode;
        button.Clicked += OnClicked;
    }

    protected override void Enabled()
    {
        Opened.ProgressChanged += Show;
        Game.Own<ModeKeys>().Changed += Show;
    }

    protected override void Disabled()
    {
        Opened.ProgressChanged -= Show;
        Game.Own<ModeKeys>().Changed -= Show;
    }

    void ShowScene(bool isOpen, bool canEnter)
    {
        Scene.Show(
            !isOpen ? ModeScene.Light.Night
            : canEnter ? ModeScene.Light.Day
            : ModeScene.Light.Dusk
        );
        // Only the picture of the challenge has stairs.
        if (Scene.Object.Get<ModeStairs>() is { } stairs)
        {
            var first = new FirstChallenge();
            stairs.Show(first, first.HighestOpenLevel);
        }
    }
}
