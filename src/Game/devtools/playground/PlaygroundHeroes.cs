using Engine;

/// <summary>H brings the next hero in place of the one that plays, B gives it its next breakthrough.</summary>
public sealed class PlaygroundHeroes : Component
{
    const int HighestLevel = 5;

    public required Playground playground;
    public required Template[] heroes;
    public required Template levelUp;

    InputAction? _next, _breakthrough;
    int _place;

    protected override void Created()
    {
        Input input = Game.Of<Input>();
        (_next, _breakthrough) = (input.Add(this, "next hero", Key.H), input.Add(this, "breakthrough", Key.B));
    }

    protected override void Update()
    {
        if (Clock.Scale == 0 || GameManager.Instance?.ActivePlayer is not { IsDie: false, ThisGrid: { } cell } hero) return;
        if (_next is { WasPressed: true }) _place = (_place + 1) % heroes.Length;
        else if (_breakthrough is { WasPressed: true } && SaveLoadDataManager.Instance is { } save)
        {
            BreakThrough(save, hero.playerType);
            Pool.Get(levelUp, Character.PlaceOf(cell));
        }
        else return;
        // Made anew, since attacks that a breakthrough has replaced don't come back.
        GameManager.AllPlayers.Remove(hero);
        hero.GridClear();
        hero.Object.Destroy();
        playground.Welcome(heroes[_place].Copy(playground.Object, Character.PlaceOf(cell)), cell);
    }

    static void BreakThrough(SaveLoadDataManager save, PlayerType hero)
    {
        int level = save.GetCharacterProgress(hero).breakthroughLevel;
        save.Server.characterProgress.RemoveAll(known => known.type == hero);
        save.Server.characterProgress.Add(new() { type = hero, isUnlocked = true, breakthroughLevel = level < HighestLevel ? level + 1 : 0 });
    }
}
