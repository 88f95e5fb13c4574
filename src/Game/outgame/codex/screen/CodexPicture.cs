using Engine;

/// <summary>
/// The heroes of a story sit by the fire and look at each other. Dusk lies over the picture as long as one is missing.
/// </summary>
public sealed class CodexPicture : Component
{
    const float FlareSeconds = 0.3f,
        FlareFrom = 0.4f,
        FlareScale = 1.6f;

    /// <summary>The space between two heroes, by how many there are.</summary>
    public float[] apart = [0, 0, 150, 128, 104, 84];
    public required Color dusk;
    public required Image flare;
    public required CodexHeroFace hero1,
        hero2,
        hero3,
        hero4,
        hero5;

    public void Show(HeroDictionaryEntry entry)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ReadOnlySpan<CodexHeroFace> places = [hero1, hero2, hero3, hero4, hero5];
        int count = Math.Min(entry.requirements.Count, places.Length);
        if (count < entry.requirements.Count)
            Log.Warning(
                $"[HeroDictionary] '{entry.id}' has {entry.requirements.Count} heroes, but the picture only "
                    + $"{places.Length} places."
            );
        for (int i = 0; i < places.Length; i++)
        {
            places[i].Object.IsOn = i < count;
            if (i < count)
                places[i].Show(entry.requirements[i], (i - (count - 1) / 2f) * apart[count]);
        }
        Object.Need<Image>().tint =
            save.IsHeroDictionaryCompleted(entry.id) || CodexNews.AreMet(save.Server, entry) ? Color.White : dusk;
    }

    /// <summary>The fire leaps up.</summary>
    public void Flare()
    {
        flare.Object.IsOn = true;
        Game.Tweens.Kill(flare);
        Color glow = flare.tint.WithAlpha(1);
        Game.Tweens.Run(flare, FlareSeconds, part =>
            {
                flare.Object.LocalScale = new(float.Lerp(FlareFrom, FlareScale, part));
                flare.tint = glow.WithAlpha(MathF.Sin(part * MathF.PI));
            })
            .With(Ease.Linear)
            .OnCompleted(() => flare.Object.IsOn = false);
    }
}
