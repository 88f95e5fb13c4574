/// <summary>Lets a guest keep his account beyond this device, and bring one back. Whoever has these popups adds itself to the game.</summary>
public interface IAccountPopups
{
    void OpenLink();
    void OpenRestore();
}
