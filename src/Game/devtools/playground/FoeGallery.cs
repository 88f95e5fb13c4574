using Engine;

/// <summary>
/// One kind of enemy after the other against a hero that nothing hurts: N brings the next one, K beats it, and E turns
/// it into an elite, each time of another kind.
/// </summary>
public sealed class FoeGallery : Tryout
{
    const int Apart = 2,
        Size = 9;

    static readonly IReadOnlyList<EliteVariantType> _variants =
    [
        .. Enum.GetValues<EliteVariantType>().Where(static variant => variant != EliteVariantType.None),
    ];

    /// <summary>The first kinds to be shown. All others of the catalog follow.</summary>
    public Template[] kinds = [];
    public required Template hero;
    public required CameraController camera;
    public required RoomLook look;

    readonly List<Ref<Enemy>> _guarded = [];
    Ref<Enemy> _foe;
    int _next,
        _variant;

    protected override void Created()
    {
        look.Lay(Size, Size);
        camera.Stage = look.Stage;
        On("next", Key.N, Next);
        On("beat", Key.K, () =>
        {
            if (_foe.Now is { } foe)
                foe.HealthSystem.TakeDamage(new() { DamageAmount = foe.CurrentHp * 2 });
        });
        On("elite", Key.E, () => BecomeElite(_variants[_variant++ % _variants.Count]));
        kinds = [.. kinds.Concat(Game.Of<Content>().All<EnemyData>().Select(kind => kind.prefab)).Distinct()];
    }

    protected override void Started()
    {
        GameManager.Instance.CurrentRoom = Object.Add<RoomController>();
        Grid cell = GridRepository.Instance.GetGridAt(Size / 2, Size / 2)!; // The scene has a floor of this size.
        Player made = GalleryHeroes.Bring(hero, Object, cell);
        made.HealthSystem.SetCheatImmortal(true);
        camera.PrepareFollowTargetImmediate(made.Object);
        Next();
    }

    void Next()
    {
        PutAway(_foe.Now);
        foreach (Ref<Enemy> guarded in _guarded)
            PutAway(guarded.Now);
        _guarded.Clear();
        _foe = Bring(kinds[_next++ % kinds.Length], Apart, 0);
    }

    void BecomeElite(EliteVariantType variant)
    {
        if (_foe.Now is not { } foe)
            return;
        foe.ResetVariant();
        foe.BecomeElite(variant);
        if (variant != EliteVariantType.Commander)
            return;
        // A commander protects other enemies, so it gets two.
        foreach (int aside in new[] { -2, 2 })
            if (Bring(kinds[0], 0, aside) is { } guarded)
                _guarded.Add(guarded);
    }

    /// <param name="right">In cells from the hero.</param>
    /// <param name="up">In cells from the hero.</param>
    static Enemy? Bring(Template kind, int right, int up) =>
        GameManager.AllPlayers.FirstOrDefault()?.ThisGrid is { } middle
            ? GalleryFoes.Bring(
                kind,
                GridRepository.Instance.GetGridAt(middle.x + right, middle.y + up),
                countsTowardsClear: true
            )
            : null;

    static void PutAway(Enemy? enemy)
    {
        if (enemy is { IsDie: false })
            RoomFoes.PutAway(enemy);
    }
}
