using System.Numerics;
using Engine;

/// <summary>
/// On a cover: the player's hero, who runs through the dark along a wall with torches, towards the eyes of enemies.
/// </summary>
public sealed class CoverRun : Component
{
    const int TorchEvery = 3;
    const float RunnerHeight = 300,
        StoneSize = 1.9f,
        WallWidth = 128 * StoneSize,
        WallHeight = 192 * StoneSize,
        UnitsPerSecond = 430;
    const string LastHero = "cover.hero";

    /// <summary>Who runs as long as the player's hero isn't known, and what he passes.</summary>
    public required Picture runner,
        torch,
        wall;
    public string runnerClip = "walk";
    public Color stone = Color.Parse("#74453f"),
        eyes = Color.Parse("#ffc63d");

    bool _knowsRunner;

    public static float GroundOf(in Area area) => area.Middle.Y - 130;

    /// <param name="cover">Gives its colours and its time. On a white one, only the hero is drawn.</param>
    public void Draw(SpriteList into, CoverImage cover, in Area area, in Matrix3x2 place, float opacity)
    {
        if (cover.IsNight)
            DrawWay(into, cover, area, place, opacity);
        DrawRunner(into, cover, new(area.Middle.X, GroundOf(area)), place, opacity);
    }

    /// <summary>Lets the hero run who was played last on this device, since the player's save isn't read yet.</summary>
    protected override void Enabled()
    {
        _knowsRunner = false;
        if (
            Game.Of<KeyValueStore>().GetText(LastHero) is { Length: > 0 } name
            && Game.Of<Content>().Find<Picture>(name) is { Figure: not null } last
        )
            runner = last;
    }

    /// <summary>
    /// Finds the hero who is played, as soon as the save is read. From then on he runs even after he has left the scene
    /// behind the cover.
    /// </summary>
    protected override void LateUpdate()
    {
        if (_knowsRunner || FindHero() is not { } hero)
            return;
        (runner, _knowsRunner) = (hero, true);
        if (FindChosen() is { } chosen)
            Game.Of<KeyValueStore>().SetText(LastHero, chosen.Name);
    }

    /// <summary>Draws the wall with its torches, and ahead of the hero the eyes of enemies in the dark.</summary>
    void DrawWay(SpriteList into, CoverImage cover, in Area area, in Matrix3x2 place, float opacity)
    {
        float ground = GroundOf(area),
            run = cover.Time * UnitsPerSecond;
        // Counted from the start of the run, so that each piece of the wall keeps its torch.
        int first = (int)MathF.Floor((area.Least.X + run) / WallWidth) - 1,
            last = (int)MathF.Ceiling((area.Most.X + run) / WallWidth) + 1;
        Color dim = new(0.5f, 0.4f, 0.52f, opacity);
        for (int i = first; i <= last; i++)
            wall.Draw(
                into,
                new Look
                {
                    Place =
                        new Matrix3x2(StoneSize, 0, 0, -StoneSize, i * WallWidth - run, ground + WallHeight) * place,
                    Tint = dim,
                }
            );
        into.Fill(place, area.Least, new(area.Most.X, ground), cover.ShadeOf(opacity));
        into.Fill(place, new(area.Least.X, ground - 10), new(area.Most.X, ground + 4), stone.WithAlpha(opacity));
        for (int i = first; i <= last; i++)
            if (i % TorchEvery == 0)
                DrawTorch(into, cover, place, new((i + 0.5f) * WallWidth - run, ground), opacity);
        DrawEyes(into, cover, place, new(area.Middle.X + 300, ground + 60), opacity);
    }

    void DrawTorch(SpriteList into, CoverImage cover, in Matrix3x2 place, Vector2 foot, float opacity)
    {
        into.Light(
            place,
            foot + new Vector2(0, 270),
            new(820, 760),
            cover.spark.WithAlpha(0.5f * opacity),
            additive: true
        );
        into.Light(place, foot, new(700, 90), cover.spark.WithAlpha(0.6f * opacity), additive: true);
        torch.Draw(
            into,
            new Look
            {
                Place = new Matrix3x2(StoneSize, 0, 0, -StoneSize, foot.X, foot.Y + 110) * place,
                Tint = Color.White.WithAlpha(opacity),
            }
        );
    }

    void DrawEyes(SpriteList into, CoverImage cover, in Matrix3x2 place, Vector2 first, float opacity)
    {
        for (int i = 0; i < 3; i++)
        {
            // Each pair blinks at a time of its own.
            if ((cover.Time * 0.45f + i * 0.37f) % 1 > 0.94f)
                continue;
            Vector2 at = first + new Vector2(80 * i, 62 * (i * 2 % 3));
            foreach (float side in (ReadOnlySpan<float>)[-13, 13])
            {
                into.Light(
                    place,
                    at + new Vector2(side, 0),
                    new(60, 60),
                    cover.glow.WithAlpha(0.5f * opacity),
                    additive: true
                );
                into.Light(place, at + new Vector2(side, 0), new(26, 34), eyes.WithAlpha(opacity), additive: true);
            }
        }
    }

    void DrawRunner(SpriteList into, CoverImage cover, Vector2 feet, in Matrix3x2 place, float opacity)
    {
        if (runner.Figure is not { } figure)
            return;
        float scale = RunnerHeight / runner.Height;
        into.Light(place, feet, new(460, 46), cover.shade.WithAlpha(0.9f * opacity), additive: false);
        FigurePose pose = default;
        if (figure.Build?.Clips.TryGetValue(runnerClip, out Clip? clip) == true)
            pose = new FigurePose { Clip = clip, Time = cover.Time * 1.35f % clip.Length };
        // He fades in from the colour of the cover instead of becoming opaque, since the parts of a transparent figure
        // show through each other.
        figure.Draw(
            into,
            pose,
            new Look
            {
                Place = new Matrix3x2(-scale, 0, 0, -scale, feet.X, feet.Y) * place,
                Flash = 1 - opacity,
                FlashColor = cover.tint.WithAlpha(1),
            }
        );
    }

    static Picture? FindHero() =>
        GameManager.Instance.ActivePlayer?.Renderer is Figure { picture: { } seen } ? seen : FindChosen();

    static Picture? FindChosen()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.IsInitialized)
            return null;
        PlayerType chosen = save.GetSavedPlayerType();
        return DataManager.Instance.PlayerDB.GetPlayerByType(chosen)?.GetFigure(save.GetLocalSelectedSkinIndex(chosen));
    }
}
