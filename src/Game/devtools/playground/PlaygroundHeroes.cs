using Engine;

/// <summary>
/// H brings the next hero in place of the one that plays, B gives it its next breakthrough, U and I change who supports
/// it.
/// </summary>
public sealed class PlaygroundHeroes : Tryout
{
    public required Playground playground;
    public required Template[] heroes;
    public required Template levelUp;

    int _place;

    protected override void Created()
    {
        On("next hero", Key.H, (_, _) => _place = (_place + 1) % heroes.Length);
        On("breakthrough", Key.B, BreakThrough);
        On("first support", Key.U, (hero, cell) => ChangeSupport(hero, cell, 0));
        On("second support", Key.I, (hero, cell) => ChangeSupport(hero, cell, 1));
    }

    void On(string name, Key key, Action<Player, Grid> change)
    {
        On(name, key, () =>
        {
            if (Clock.Scale != 0 && GameManager.Instance.ActivePlayer is { IsDie: false, ThisGrid: { } cell } hero)
                Change(hero, cell, change);
        });
    }

    /// <summary>The hero is made anew, since attacks that a breakthrough has replaced don't come back.</summary>
    void Change(Player hero, Grid cell, Action<Player, Grid> change)
    {
        change(hero, cell);
        GameManager.AllPlayers.Remove(hero);
        hero.GridClear();
        EventManager.Instance.OnPlayerDespawned?.Invoke(hero);
        hero.Object.Destroy();
        playground.Welcome(heroes[_place].Copy(playground.Object, Character.PlaceOf(cell)).Need<Player>(), cell);
    }

    void BreakThrough(Player hero, Grid cell)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int level = save.GetCharacterProgress(hero.playerType).breakthroughLevel;
        save.Server.characterProgress.RemoveAll(known => known.type == hero.playerType);
        save.Server.characterProgress.Add(
            new()
            {
                type = hero.playerType,
                isUnlocked = true,
                breakthroughLevel = level < HeroPrices.MostBreakthroughs ? level + 1 : 0,
            }
        );
        Pool.Get(levelUp, Character.PlaceOf(cell));
    }

    /// <summary>Goes through all heroes who can support this one, and then nobody.</summary>
    static void ChangeSupport(Player hero, Grid cell, int slot)
    {
        HeroSupports supports = SaveLoadDataManager.Instance.Supports;
        PlayerType next = supports.Of(hero.playerType, slot) + 1 ?? PlayerType.Warrior;
        while (next == hero.playerType || next == supports.Of(hero.playerType, 1 - slot))
            next++;
        bool isSupported = HeroRecords.IsHero(next);
        if (isSupported)
            supports.Choose(hero.playerType, slot, next, isSaved: false);
        else
            supports.Clear(hero.playerType, slot, isSaved: false);
        string name = isSupported ? $"hero.{next.ToString().ToLowerInvariant()}" : "playground.no_support";
        InGameMessageManager.Instance.ShowLocalizedMessage(name, cell.vector3Pos);
    }
}
