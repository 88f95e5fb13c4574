using Engine;

/// <summary>
/// Shows how well a warning is seen: B puts a tall foe on the cell below the hero, and M, C and R warn of the hero's
/// cell, his column and his row, V of a heavy blow on his cell. T brings a crowd around him, of which E lets a few
/// strike at a time. N lays the floor of the next place.
/// </summary>
public sealed class DangerGallery : SparringRoom
{
    public required Template tallFoe;

    /// <summary>At most one for each of the places around the hero.</summary>
    public Template[] crowd = [];

    /// <summary>Those that keep hitting whoever is near.</summary>
    public Bless[] blessings = [];

    /// <summary>How long each warning takes.</summary>
    public float seconds = 0.8f;

    readonly List<Ref<Enemy>> _crowd = [];
    PlaceLook[] _places = [];
    int _shown,
        _striker;

    protected override void Started()
    {
        base.Started();
        _places = [.. Game.Of<Content>().All<PlaceLook>().OrderBy(place => place.stage)];
        On("the next floor", Key.N, LayNext);
        On("a tall foe below", Key.B, () => Bring(tallFoe, 0, -1));
        On("warn of his cell", Key.M, () => DangerArea.Show(Hero.ThisGrid, seconds));
        On("warn of a heavy blow on it", Key.V, () => DangerArea.Show(Hero.ThisGrid, seconds, isHeavy: true));
        On("warn of his column", Key.C, () => Warn(0, 1));
        On("warn of his row", Key.R, () => Warn(1, 0));
        On("two blows on one cell", Key.Q, WarnTwice);
        On("a crowd", Key.T, BringCrowd);
        On("some of the crowd strike", Key.E, LetStrike);
        On("conditions for the crowd", Key.U, Afflict);
        On("blessings against the crowd", Key.Y, Bless);
    }

    void LayNext()
    {
        look.place = _places[_shown++ % _places.Length];
        look.Lay(Size, Size);
    }

    void Warn(int right, int up)
    {
        const int Reach = 3;
        if (Hero.ThisGrid is not { } cell)
            return;
        for (int i = -Reach; i <= Reach; i++)
            DangerArea.Show(GridRepository.Instance.GetGridAt(cell.x + i * right, cell.y + i * up), seconds);
    }

    void WarnTwice()
    {
        Grid cell = FromMiddle(-3, -2);
        DangerArea.Show(cell, seconds);
        After(0.3f, () => DangerArea.Show(cell, seconds + 0.3f));
    }

    void BringCrowd()
    {
        (int Right, int Up)[] around =
        [
            (0, 1),
            (-1, 0),
            (1, 1),
            (0, -1),
            (-1, 1),
            (-1, -1),
            (2, 0),
            (1, -1),
            (0, 2),
            (-2, 0),
        ];
        foreach ((Template kind, (int right, int up)) in crowd.Zip(around))
            if (Bring(kind, right, up) is { } foe)
                _crowd.Add(foe);
    }

    void LetStrike()
    {
        const int Together = 3;
        for (int i = 0; i < Together && _crowd.Count > 0; i++)
            if (_crowd[_striker++ % _crowd.Count].Now is { IsDie: false } foe)
            {
                foe.aiMachine.blackBoard.nearEenmyCharacter = Hero;
                foe.LookAtCharacter(Hero);
                foe.PerformAttackAction(foe.attacks[0]);
            }
    }

    void Afflict()
    {
        StatusType[] all = [StatusType.Burn, StatusType.Poison, StatusType.Frostbite, StatusType.Bleed];
        for (int i = 0; i < _crowd.Count; i++)
            _crowd[i].Now?.ConditionHandler.AddEffect(all[i % all.Length], 2, Hero, this);
    }

    void Bless()
    {
        PlayerBlesses owned = Hero.currentPlayerBlesses;
        foreach (Bless blessing in blessings)
            owned.AddBlessing(new(blessing, tagsToActivate: -1));
        owned.ReapplyAllBuffs();
    }

    /// <returns>A foe that does nothing by itself; null if there is no room.</returns>
    static Enemy? Bring(Template kind, int right, int up)
    {
        Enemy? foe = GalleryFoes.Bring(kind, FromMiddle(right, up), countsTowardsClear: true);
        foe?.SetAIEnabled(false);
        return foe;
    }
}
