using Engine;

/// <summary>Gold fills a button from below as soon as it can be pressed.</summary>
public sealed class LampFace : Component
{
    const float FillSeconds = 0.2f;

    public required Image lit;
    public required Text label;

    /// <summary>The colours of the label, on the dark button and on the lit one.</summary>
    public Color onDark = Color.Parse("#ffc63d"),
        onLit = Ink.OnLight;

    protected override void Enabled() => Show(0);

    protected override void Update()
    {
        float wanted = Object.Need<Button>().isPressable ? 1 : 0,
            step = Clock.StepSeconds / FillSeconds;
        if (lit.filled != wanted)
            Show(Math.Clamp(wanted, lit.filled - step, lit.filled + step));
    }

    void Show(float part)
    {
        lit.filled = part;
        label.color = part < 0.5f ? onDark : onLit;
    }
}
