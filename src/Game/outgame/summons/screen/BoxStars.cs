using Engine;

/// <summary>The stars on the box. Each tap lights one, and the colour of the last is that of the best piece.</summary>
public sealed class BoxStars : Component
{
    /// <summary>One star for each step.</summary>
    public required Image[] counterSlots;
    public required Box[] counterSparkFx;
    public Color counterDisabledColor = new(140 / 255f, 140 / 255f, 140 / 255f, 0.2f);

    /// <summary>The colours, from the plainest to the best.</summary>
    public required Color[] counterTierColors;

    /// <summary>Takes the colour of the last star.</summary>
    public required Image halo;

    int _lit;

    public void Darken()
    {
        _lit = 0;
        foreach (Image star in counterSlots)
            star.tint = counterDisabledColor;
        foreach (Box spark in counterSparkFx)
            spark.Object.IsOn = false;
        halo.tint = Color.Clear;
    }

    /// <param name="isRise">True when the star is better than the one before.</param>
    public void Light(int level, bool isRise)
    {
        counterSlots[_lit].tint = counterTierColors[level];
        halo.tint = level > 0 ? counterTierColors[level] : Color.Clear;
        if (isRise)
            counterSparkFx[_lit].Object.IsOn = true;
        _lit++;
    }
}
