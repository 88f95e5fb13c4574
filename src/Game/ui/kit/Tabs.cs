using Engine;

/// <summary>A row of tabs, one of which is chosen.</summary>
public sealed class Tabs : Component
{
    List<Toggle>? _all;

    /// <summary>Raised with the place of the chosen tab, from 0 on.</summary>
    public event Action<int>? Chosen;

    /// <summary>
    /// All tabs. They are found at the first call, since the screen around the row may need them before
    /// <see cref="Created"/>.
    /// </summary>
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
