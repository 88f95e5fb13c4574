using Engine;

/// <summary>When the next point has grown; without a word while nothing grows.</summary>
public sealed class NextSatiety : Component
{
    public required Text next;

    TimeLeft? _shown;

    protected override void LateUpdate()
    {
        TimeLeft left = new((long)(UserCurrencyManager.Instance.RemainingRegenTime * 1000));
        if (left == _shown)
            return;
        _shown = left;
        if (left.IsOver)
            next.Value = "";
        else
            next.Show("refill.next", left);
    }
}
