using Engine;

/// <summary>What else can be gathered for an event, and how far that has come: `event-gauge.xml`.</summary>
public sealed class EventGaugeRow : Component
{
    public required Text title,
        count,
        detail,
        reset;
    public required Slider slider;

    public void Show(int gathered, int most)
    {
        count.Value = string.Create(Texts.Writing, $"{gathered:N0} / {most:N0}");
        slider.most = Math.Max(1, most);
        slider.Set(gathered, tell: false);
    }
}
