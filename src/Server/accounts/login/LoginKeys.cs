using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// The keys with which the login provider signs and encrypts. They are stored with the accounts, so that all hosts
/// share them and proofs stay valid after a restart.
/// </summary>
sealed class LoginKeys(byte[] signing)
{
    public static async Task<LoginKeys> Load(IAccountStore store)
    {
        const string Name = "loginKey";
        string key = await store.Change(IAccountStore.ServerItself, entries =>
        {
            if (entries.Find(Name) is { } known)
                return known;
            using var made = ECDsa.Create(ECCurve.NamedCurves.nistP256);
            string text = Convert.ToHexString(made.ExportPkcs8PrivateKey());
            entries.Put(Name, text);
            return text;
        });
        return new(Convert.FromHexString(key));
    }

    public ECDsa Signing()
    {
        var key = ECDsa.Create();
        key.ImportPkcs8PrivateKey(signing, out _);
        return key;
    }

    /// <param name="purpose">Each purpose has a secret of its own.</param>
    public byte[] Secret(string purpose) =>
        HKDF.DeriveKey(HashAlgorithmName.SHA256, signing, 32, info: Encoding.UTF8.GetBytes(purpose));
}
