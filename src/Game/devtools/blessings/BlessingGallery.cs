using Engine;

/// <summary>
/// Tries out any blessing at any grade, on a foe that neither moves nor fights back. N and P change the blessing, U its
/// grade, and B keeps it while the next ones are tried.
/// </summary>
public sealed class BlessingGallery : SparringRoom
{
    /// <summary>These come first and in this order, so that a demo finds them. All others follow.</summary>
    public Bless[] blessings = [];

    /// <summary>Keys lay these to the left of the hero.</summary>
    public required Template slime,
        lava;
    public required Text title;

    BlessInstance _tried = null!; // Made in Started, before any key is heard.
    int _index,
        _grade;

    protected override void Started()
    {
        base.Started();
        blessings =
        [
            .. blessings.Concat(Game.Of<Content>().All<Bless>().OrderBy(blessing => blessing.itemID)).Distinct(),
        ];
        On("next blessing", Key.N, () => Try(_index + 1, _grade));
        On("previous blessing", Key.P, () => Try(_index - 1, _grade));
        On("next grade", Key.U, () => Try(_index, (_grade + 1) % (BlessInstance.HighestGrade + 1)));
        On("details", Key.I, () => PopupCanvasManager.Instance.ShowBlessInfoPopup(_tried, default));
        On("keep blessing", Key.B, () => Add(_index + 1, _grade));
        On("drop kept blessings", Key.V, DropKept);
        On("gain karma", Key.C, GainKarma);
        On("gain gold", Key.M, () => ItemManager.Instance.AddGold(30));
        On("burn whoever stands to the right", Key.E, Burn);
        On("block more", Key.Q, () =>
            Hero.AttributeSystem.AddModifier(
                StatType.DefenceRate,
                new(1, ModifierType.Const, this, StatModifierLayer.Run)
            )
        );
        On("lay slime", Key.T, () => Lay(slime));
        On("lay lava", Key.Y, () => Lay(lava));
        On("enter the room", Key.R, () => EventManager.Instance.OnRoomEnter?.Invoke(Room.roomData));
        Add(0, 0);
    }

    /// <summary>Replaces the blessing that was tried before.</summary>
    void Try(int index, int grade)
    {
        Hero.currentPlayerBlesses.RemoveBlessing(_tried.InstanceID);
        Add(index, grade);
    }

    void Add(int index, int grade)
    {
        // The last blessing may have moved the hero, and each is tried from the same place.
        Grid middle = FromMiddle(0, 0);
        if (Hero.ThisGrid != middle)
            Hero.TeleportToGrid(middle);
        _index = (index + blessings.Length) % blessings.Length;
        _grade = grade;
        _tried = new(blessings[_index], tagsToActivate: -1);
        _tried.SetBaseGrade(grade);
        PlayerBlesses owned = Hero.currentPlayerBlesses;
        owned.AddBlessing(_tried);
        owned.ReapplyAllBuffs();
        title.Value = $"{Game.Of<Texts>().Get(blessings[_index].localizedName.Name)} +{grade}";
    }

    void DropKept()
    {
        PlayerBlesses owned = Hero.currentPlayerBlesses;
        foreach (string id in owned.MyArtifacts.Keys.ToArray())
            if (id != _tried.InstanceID)
                owned.RemoveBlessing(id);
    }

    void Burn()
    {
        if (FromMiddle(1, 0).GridEntity is Enemy foe)
            foe.ConditionHandler.AddEffect(StatusType.Burn, BlessInstance.HighestGrade, Hero, this);
    }

    static void Lay(Template trap)
    {
        foreach ((int right, int up) in (ReadOnlySpan<(int, int)>)[(-1, 0), (-1, 1), (-1, -1), (-2, 0)])
        {
            Grid cell = FromMiddle(right, up);
            Pool.Get(trap, new(cell.x, cell.y)).Need<Trap>().Initialize(cell);
        }
    }

    static void GainKarma()
    {
        SaveLoadDataManager.Instance.Runtime.karmaLevelPoints++;
        KarmaManager.Instance.NotifyKarmaChanged();
    }
}
