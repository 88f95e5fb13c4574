using Engine;

/// <summary>The buttons that filter and sort a bag of equipment.</summary>
public sealed class BagFilters : Component
{
    public required EquipmentInventoryFilter inventoryFilter;
    public required EquipmentTypeFilter typeFilter;
    public required Button filterAllButton,
        filterTypeButton,
        filterRarityButton;

    /// <summary>Each is seen while its filter is in use.</summary>
    public required SceneObject filterAllActiveObj,
        filterTypeActiveObj,
        filterRarityActiveObj;
    public required Image filterTypeSign;

    /// <summary>Raised with true when the first piece of the new order shall be chosen.</summary>
    public event Action<bool>? Changed;

    public BagOrder Order => field ??= new(typeFilter, inventoryFilter);

    /// <summary>Switches all filters off.</summary>
    public void Reset()
    {
        typeFilter.Reset();
        inventoryFilter.ResetApplied();
    }

    /// <summary>Closes a panel that lies over the bag. False when there is none.</summary>
    public bool TryGoBack()
    {
        if (inventoryFilter.Object.IsOn)
            inventoryFilter.Close();
        else if (typeFilter.Object.IsOn)
            typeFilter.Close();
        else
            return false;
        return true;
    }

    public void ShowApplied()
    {
        filterTypeActiveObj.IsOn = typeFilter.Type is not null;
        filterRarityActiveObj.IsOn = inventoryFilter.IsApplied;
        filterAllActiveObj.IsOn = !filterTypeActiveObj.IsOn && !filterRarityActiveObj.IsOn;
        filterTypeSign.picture = typeFilter.SignOf(typeFilter.Type ?? EquipmentType.Ring);
    }

    protected override void Created()
    {
        inventoryFilter.Initialize();
        inventoryFilter.Changed += () => Changed?.Invoke(false);
        filterRarityButton.Authored += inventoryFilter.Open;
        filterAllButton.Authored += ShowAll;
        filterTypeButton.Authored += typeFilter.Toggle;
        typeFilter.Chosen += () => Changed?.Invoke(true);
    }

    void ShowAll()
    {
        inventoryFilter.ResetApplied();
        typeFilter.Choose(null);
    }
}
