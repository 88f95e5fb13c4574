using Engine;

/// <summary>One kind of enemy after the other against a hero that nothing hurts: N brings the next one, K beats it, E makes it the next elite.</summary>
public sealed class FoeGallery : Tryout
{
    const int Apart = 2, Size = 9;

    /// <summary>Those of the catalog that aren't named come after these.</summary>
    public Template[] kinds = [];
    public required Template hero;
    public required CameraController camera;
    public required RoomLook look;

    Enemy? _foe;
    int _next, _variant;

    protected override void Created()
    {
        look.Lay(Size, Size);
        On("next", Key.N, Next);
        On("beat", Key.K, () => _foe?.HealthSystem?.TakeDamage(new() { DamageAmount = _foe.CurrentHp * 2 }));
        On("elite", Key.E, () => BecomeElite((EliteVariantType)(_variant++ % 5 + 1)));
        kinds = [.. kinds.Concat(Game.Of<Content>().All<EnemyData>().Select(kind => kind.prefab)).Distinct()];
    }

    protected override void Started()
    {
        Grid cell = GridRepository.Instance!.GetGridAt(4, 4)!; // The scene lays them.
        Player made = hero.Copy(Object).Get<Player>() ?? throw new InvalidOperationException($"{hero} is no hero.");
        GameManager.AllPlayers.Add(made);
        made.PlayerInitializeFromRuntime(cell, preserveCombatVitals: false);
        made.HealthSystem?.SetCheatImmortal(true);
        camera.PrepareFollowTargetImmediate(made.Object);
        Next();
    }

    void Next()
    {
        if (_foe is { IsAlive: true, Object.IsActive: true, IsDie: false } last)
        {
            last.GridClear();
            Pool.Return(last.Object);
        }
        Template kind = kinds[_next++ % kinds.Length];
        _foe = Pool.Get(kind, default).Get<Enemy>();
        Player made = GameManager.AllPlayers[0];
        _foe?.Initialize(GridRepository.Instance?.GetGridAt((made.ThisGrid?.x ?? 4) + Apart, made.ThisGrid?.y ?? 4));
    }

    void BecomeElite(EliteVariantType variant)
    {
        _foe?.ResetVariant();
        _foe?.BecomeElite(variant);
    }
}
