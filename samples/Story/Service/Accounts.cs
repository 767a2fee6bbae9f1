using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Storvane.Host;

namespace Storvane.Samples.Story;

/// <summary>The readers that the service knows, kept in a file. Without a file they are forgotten when the service ends.</summary>
internal sealed class Accounts
{
    private readonly Lock _lock = new();
    private readonly string? _file;
    private Dictionary<string, AccountState> _states;
    private byte[] _saved;

    public Accounts(string? file)
    {
        _file = file;
        _saved = File.Exists(file) ? File.ReadAllBytes(file) : "{}"u8.ToArray();
        try
        {
            _states = Read();
        }
        catch (JsonException broken)
        {
            Log.Error($"The accounts can't be read and begin anew; the old file is kept as {file}.broken", broken);
            File.Move(file!, file + ".broken", overwrite: true);
            (_saved, _states) = ("{}"u8.ToArray(), []);
        }
    }

    /// <summary>Signs a reader in; whoever isn't known yet gets an account. False when the password is wrong.</summary>
    public bool SignIn(string name, string password)
    {
        var digest = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(password)));
        return Change(() =>
        {
            if (!_states.TryGetValue(name, out var known))
                _states[name] = known = new() { Identifier = Guid.NewGuid().ToString("N"), PasswordDigest = digest };
            return known.PasswordDigest == digest;
        });
    }

    /// <summary>Changes an account and saves it. If anything fails, nothing has changed.</summary>
    public T Change<T>(string name, Func<AccountState, T> change) => Change(() => change(_states[name]));

    private T Change<T>(Func<T> change)
    {
        lock (_lock)
        {
            try
            {
                var result = change();
                var now = JsonSerializer.SerializeToUtf8Bytes(_states);
                if (_file is not null && !now.AsSpan().SequenceEqual(_saved))
                    SafeFile.Write(_file, now, ownerOnly: true);
                _saved = now;
                return result;
            }
            catch
            {
                _states = Read();
                throw;
            }
        }
    }

    private Dictionary<string, AccountState> Read() => JsonSerializer.Deserialize<Dictionary<string, AccountState>>(_saved)!;
}
