using Engine;

/// <summary>
/// The hero in the light, and the look in which he stands there. The parts of the screen ask here instead of each
/// other. Whoever changes anything that can be seen calls <see cref="Refresh"/>, and all of the screen is shown anew.
/// </summary>
public sealed class HeroSelection : Component
{
    bool _isStale;

    /// <summary>The player doesn't own the look that is shown.</summary>
    bool _isTriedOn;

    /// <summary>Raised once at the end of a step, however much has changed in it.</summary>
    public event Action? Changed;

    /// <summary>Total until the screen is first opened.</summary>
    public PlayerType Type { get; private set; } = PlayerType.Total;

    public PlayerData Hero => DataManager.Instance.PlayerDB.GetPlayerByType(Type)!; // Each hero has a record.

    /// <summary>The look that is shown. The save may hold another one.</summary>
    public int Skin { get; private set; }

    /// <summary>The price of the look that is tried on; null when it can't be bought.</summary>
    public Price? Offer =>
        _isTriedOn && IsUnlocked(Type) && !IsOwned(Type, Skin) && !Hero.IsSkinPurchaseDisabled(Skin)
            ? new(ItemIDType.SkinTicket, Hero.GetSkinUnlockPrice(Skin))
            : null;

    /// <summary>
    /// Gets the hero and his look when another screen has asked for them; null otherwise. Meanwhile nothing is sold,
    /// and the choice isn't saved.
    /// </summary>
    public Action<PlayerType, int>? Picked { get; set; }
    public bool IsPicking => Picked is not null;

    /// <summary>Whether fragments are being spent. Nothing else is sold meanwhile.</summary>
    public bool IsSpending { get; set; }

    /// <summary>
    /// The hero who was won here last. The save may say so only after the next answer of the server, but the lesson
    /// about heroes goes on.
    /// </summary>
    public PlayerType? Won { get; set; }

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public bool IsUnlocked(PlayerType hero) =>
        Save.GetCharacterProgress(hero).isUnlocked || hero == Won && !Save.IsHeroPickUpTutorialDone;

    /// <summary>How many lamps of the hero burn.</summary>
    public static int LevelOf(PlayerType hero) => HeroRecords.BreakthroughOf(Save.Server, hero);

    public static bool IsOwned(PlayerType hero, int skin) =>
        skin < 1 || Save.GetCharacterProgress(hero).unlockedSkinIndices.Contains(skin);

    /// <summary>
    /// The look that the save holds for a hero, or his first one if the player doesn't own that look any more.
    /// </summary>
    public static int KeptSkin(PlayerType hero)
    {
        int kept = Save.GetLocalSelectedSkinIndex(hero);
        bool isThere = kept < DataManager.Instance.PlayerDB.GetPlayerByType(hero)!.GetSkinCount(); // Each has a record.
        return isThere && IsOwned(hero, kept) ? kept : 0;
    }

    /// <summary>Puts a hero into the light, in the look that he wears.</summary>
    public void Choose(PlayerType hero)
    {
        Type = hero;
        Look(KeptSkin(hero));
    }

    /// <summary>Shows the hero in that look. One that the player doesn't own is only tried on.</summary>
    public void Look(int skin)
    {
        Skin = skin;
        _isTriedOn = !IsOwned(Type, skin);
        Refresh();
    }

    public void Refresh() => _isStale = true;

    protected override void Enabled() => ItemManager.Instance.OnItemCountChanged += Hear;

    protected override void Disabled() => ItemManager.Instance.OnItemCountChanged -= Hear;

    protected override void LateUpdate()
    {
        if (!_isStale)
            return;
        _isStale = false;
        SettleLook();
        Changed?.Invoke();
    }

    /// <summary>
    /// An answer of the server may have given or taken the look. One that is tried on stays, or the button would
    /// suddenly sell something else.
    /// </summary>
    void SettleLook()
    {
        if (IsOwned(Type, Skin))
            _isTriedOn = false;
        else if (!_isTriedOn)
            Skin = KeptSkin(Type);
    }

    void Hear(ItemIDType item, int count)
    {
        if (item == ItemIDType.SkinTicket || HeroSnapshot.IsFragment(item))
            Refresh();
    }
}
