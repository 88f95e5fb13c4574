using Engine;

/// <summary>
/// The hero where the lanes meet. His pose is worked out from the second of the song, so he stands still when the song
/// is held.
/// </summary>
sealed class SongHero
{
    const double HurtSeconds = 0.6,
        HurtBlinksPerSecond = 18,
        HealedSeconds = 0.3,
        Never = -100;

    static readonly Color _hurt = new(1, 0.3f, 0.3f, 0.4f),
        _healed = new(0.55f, 1, 0.6f);

    readonly SongBody _body;
    readonly Clip?[] _blows,
        _idles;
    MoonCollectDirection _facing;
    double _struckAt,
        _hurtAt,
        _healedAt;
    float _blowSeconds;

    public SongHero(MoonCollectSettings settings, SongLanes lanes, SceneObject parent)
    {
        _body = new("Player_P_Unknown", parent) { Place = lanes.Centre };
        Template hero = settings.playerPrefab!; // The session can't be made without it.
        Picture? picture = Dressed(hero.Need<Player>().playerType);
        _body.Appear(picture, false, null);
        _body.Sort(lanes.Centre);
        _blows =
        [
            ClipOf(settings.attackBack),
            ClipOf(settings.attackSide),
            ClipOf(settings.attackFront),
            ClipOf(settings.attackSide),
        ];
        _idles =
        [
            ClipOf(settings.idleBack),
            ClipOf(settings.idleSide),
            ClipOf(settings.idleFront),
            ClipOf(settings.idleSide),
        ];
        Reset();

        Clip? ClipOf(string name) => picture?.Figure?.Build?.Clips.GetValueOrDefault(name);
    }

    public Figure Figure => _body.Figure;

    public void Reset()
    {
        _facing = MoonCollectDirection.Down;
        _struckAt = Never;
        _hurtAt = Never;
        _healedAt = Never;
        Show(0, 0, canBeHurt: false);
    }

    public void Strike(MoonCollectDirection lane, double time, double seconds)
    {
        _facing = lane;
        _struckAt = time;
        _blowSeconds = (float)seconds;
    }

    public void Hurt(double time) => _hurtAt = time;

    public void Heal(double time) => _healedAt = time;

    /// <param name="beatPart">How much of the present beat is over, from 0 to 1. He sways with it.</param>
    public void Show(double time, float beatPart, bool canBeHurt)
    {
        double struck = time - _struckAt;
        if (struck >= 0 && struck < _blowSeconds)
            _body.Pose(_blows[(int)_facing], (float)(struck / _blowSeconds));
        else
            _body.Pose(_idles[(int)_facing], beatPart);
        Figure.mirror = _facing == MoonCollectDirection.Right;
        double hurt = time - _hurtAt,
            healed = time - _healedAt;
        _body.Tint =
            canBeHurt && hurt is >= 0 and < HurtSeconds && (int)(hurt * HurtBlinksPerSecond) % 2 == 0 ? _hurt
            : healed is >= 0 and < HealedSeconds ? _healed
            : Color.White;
    }

    /// <summary>The hero in the look that the player has chosen for him.</summary>
    static Picture? Dressed(PlayerType hero) =>
        DataManager
            .Instance.PlayerDB.GetPlayerByType(hero)! // Each hero has a record.
            .GetFigure(SaveLoadDataManager.Instance.GetLocalSelectedSkinIndex(hero));
}
