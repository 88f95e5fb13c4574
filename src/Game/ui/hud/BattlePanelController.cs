using Audio.SFX;
using Engine;
using OutGame.Backend;

/// <summary>Shows the hero of a run and his purse, in seven sections that fade on their own.</summary>
public sealed partial class BattlePanelController : Component
{
    public required E100GaugeUI e100GaugeUI;
    public required GunnerGuageUI gunnerGuageUI;
    public required StatusDisplayUI mobileStatusInfoPopupP1;
    public required Box mobileBingoBoard_4X4_P1,
        mobileBingoBoard_3X3_P1;
    public required InGameBingoController board;
    public required BingoBoardView mobileBingoBoardView_4X4_P1,
        mobileBingoBoardView_3X3_P1;
    public required Button settingsButton,
        discordButton,
        blessInventoryButton,
        blessRearrangeButton;

    /// <summary>Where <see cref="FirstNotes"/> are read.</summary>
    public required Text firstNote;

    /// <summary>The web page where players meet. Without one its button is hidden.</summary>
    public string discordCommunityUrl = "";

    Ref<Player> _player;

    /// <summary>Null unless the address is that of a web page: opening anything else could start a program.</summary>
    internal Uri? CommunityPage =>
        Uri.TryCreate(discordCommunityUrl, UriKind.Absolute, out Uri? page) && page.Scheme == Uri.UriSchemeHttps
            ? page
            : null;

    /// <summary>Shows a note that players read only once; null hides it.</summary>
    public void ShowFirstNote(string? words)
    {
        // The box around the text is its background.
        firstNote.Object.Parent!.IsOn = words is not null;
        firstNote.Value = words ?? "";
    }

    public void Initialize(Player player)
    {
        _player = player;
        HideGauges();
        (player as IGaugedHero)?.ShowGauge(this);
        if (player != GameManager.Instance.ActivePlayer)
            return;
        board.Initialize(player);
        mobileStatusInfoPopupP1.Initialize(player);
    }

    public void Unbind()
    {
        (_player.Now as IGaugedHero)?.LeaveGauge(this);
        HideGauges();
        _player = default;
    }

    public void OnClick_OpenSettings()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<SettingsPopupUI>();
    }

    public void OnClick_OpenDiscord()
    {
        if (CommunityPage is not { } page)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        ServerPages.Open(page);
    }

    public void OpenBlessInventory()
    {
        if (GameManager.Instance.ActivePlayer is { } hero)
            PopupCanvasManager.Instance.blessInventoryController.Open(hero);
    }

    public void OpenBlessRearrangeFromHud()
    {
        if (!KarmaRuntimeModifiers.Tuning.CanOpenBlessRearrangeAnywhere)
            return;
        if (!BingoManager.Instance.HasBlessings)
        {
            SystemMessages.Refuse("board.nothing");
            return;
        }
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupCanvasManager.Instance.OpenBlessRearrange();
    }

    protected override void Created()
    {
        settingsButton.Clicked += OnClick_OpenSettings;
        discordButton.Clicked += OnClick_OpenDiscord;
        blessInventoryButton.Clicked += OpenBlessInventory;
        blessRearrangeButton.Clicked += OpenBlessRearrangeFromHud;
        discordButton.Object.IsOn = CommunityPage is not null;
    }

    protected override void Enabled()
    {
        SetAllSectionsAlpha(1);
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += BindOrRebind;
        events.OnPlayerDespawned += HeroLeft;
        KarmaRuntimeModifiers.OnBlessRearrangeAccessChanged += ShowRearrangeButton;
        ShowRearrangeButton(KarmaRuntimeModifiers.Tuning.CanOpenBlessRearrangeAnywhere);
        BindOrRebind(GameManager.Instance.ActivePlayer);
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= BindOrRebind;
        events.OnPlayerDespawned -= HeroLeft;
        KarmaRuntimeModifiers.OnBlessRearrangeAccessChanged -= ShowRearrangeButton;
    }

    /// <summary>
    /// Binds even the same hero again, since his board may have grown while the panel was switched off.
    /// </summary>
    void BindOrRebind(Player? player)
    {
        if (player is null)
            return;
        Unbind();
        Initialize(player);
    }

    void HeroLeft(Player player)
    {
        if (_player.Now == player)
            Unbind();
    }

    void ShowRearrangeButton(bool isOpen) => blessRearrangeButton.Object.IsOn = isOpen;

    void HideGauges() => e100GaugeUI.Object.IsOn = gunnerGuageUI.Object.IsOn = false;
}
