using Engine;

/// <summary>Light that bursts out of a cell when a merge has made something better.</summary>
public sealed class MergeBurst : Component
{
    const float Seconds = 0.8f,
        From = 0.4f,
        To = 1.5f;

    public required Image light;

    /// <summary>The colours for uncommon, rare, unique and legendary pieces. Others have no burst.</summary>
    public required Color[] colors;

    public void Play(ItemRarity rarity)
    {
        int color = rarity - ItemRarity.Uncommon;
        if (color < 0 || color >= colors.Length)
            return;
        Game.Tweens.Kill(light);
        Object.IsOn = true;
        Game.Tweens.Run(light, Seconds, part =>
            {
                light.Object.LocalScale = new(float.Lerp(From, To, part));
                light.tint = colors[color].WithAlpha(1 - part);
            })
            .OnCompleted(() => Object.IsOn = false);
    }

    protected override void Disabled() => Game.Tweens.Kill(light);
}
