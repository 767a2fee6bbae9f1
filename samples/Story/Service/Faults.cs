namespace Storvane.Samples.Story;

/// <summary>Decides which requests to the local service fail, and how. Tests set a fault; a person can write one into a file.</summary>
internal sealed class Faults(string? file)
{
    private readonly Lock _lock = new();
    private ServiceFault? _current;
    private int _left;

    public ServiceFault? Current
    {
        get => _current;
        set
        {
            lock (_lock)
                (_current, _left) = (value, value?.Times ?? 0);
        }
    }

    /// <summary>The fault for this request, or one that does nothing.</summary>
    /// <param name="request">The path, or the request's operations as text.</param>
    public ServiceFault Take(string request)
    {
        lock (_lock)
        {
            // The file may exist for a moment before its content is written.
            if (File.Exists(file) && File.ReadAllText(file) is { Length: > 0 } written)
            {
                File.Delete(file);
                Current = ServiceFault.Parse(written);
            }
            var suffers = _left > 0 && (_current!.Where.Length > 0 ? request.Contains(_current.Where) : request != "/token");
            if (!suffers)
                return new ServiceFault();
            _left--;
            return _current!;
        }
    }
}
