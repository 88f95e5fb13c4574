using Engine;

/// <summary>Shows the time until the next point of satiety grows back. Empty if the satiety is full.</summary>
public sealed class NextSatiety : Component
{
    public required Text next;

    TimeLeft? _shown;

    protected override void LateUpdate()
    {
        TimeLeft left = new((long)(UserCurrencyManager.Instance.Stamina.Countdown.SecondsLeft * 1000));
        if (left == _shown)
            return;
        _shown = left;
        if (left.IsOver)
            next.Value = "";
        else
            next.Show("refill.next", left);
    }
}
