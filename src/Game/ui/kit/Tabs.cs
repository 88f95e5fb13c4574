using Engine;

/// <summary>A row of tabs, one of which is chosen.</summary>
public sealed class Tabs : Component
{
    List<Toggle>? _all;

    /// <summary>With the place of the tab, from 0.</summary>
    public event Action<int>? Chosen;

    /// <summary>All tabs, also before the row was ever active, since the screen around it may begin earlier.</summary>
    public IReadOnlyList<Toggle> All
    {
        get
        {
            if (_all is not null)
                return _all;
            _all = [];
            Object.GetAllInChildren(_all, alsoInactive: true);
            for (int i = 0; i < _all.Count; i++)
            {
                int tab = i;
                _all[i].Changed += isSet =>
                {
                    if (isSet)
                        Chosen?.Invoke(tab);
                };
            }
            return _all;
        }
    }

    public void Choose(int tab) => All[tab].Set(true);

    protected override void Created() => _ = All;
}
